/*
 * Joins the record families into one server state and one list of endpoints. The `families` table
 * drives both: createWorld runs each family's seed and files the result under the family's name,
 * and `endpoints` strings together what the modules offer. Handlers receive the world with each
 * call, so one family can work on another's records; the warehouse endpoints, for instance, have
 * an empty state of their own and change `world.masterData.warehouses`. A new family has to be
 * imported and entered in the table, or it has neither state nor endpoints.
 */
import type { Envelope } from '../records/envelope';
import type { Endpoint } from './endpoints';
import * as catalogue from './goods/catalogue';
import * as classes from './goods/classes';
import * as home from './goods/home';
import * as managerProducts from './goods/managerProducts';
import * as newProducts from './goods/newProducts';
import * as packages from './goods/packages';
import * as pictures from './goods/pictures';
import * as priceLists from './goods/priceLists';
import * as promotions from './goods/promotions';
import * as specTemplates from './goods/specTemplates';
import * as stockLevels from './goods/stockLevels';
import * as units from './goods/units';
import * as cart from './orders/cart';
import * as checkout from './orders/checkout';
import * as coupons from './orders/coupons';
import * as credit from './orders/credit';
import * as deliveries from './orders/deliveries';
import * as deliveryActions from './orders/deliveryActions';
import * as deliveryForm from './orders/deliveryForm';
import * as documents from './orders/documents';
import * as draftOrder from './orders/draftOrder';
import * as invoices from './orders/invoices';
import * as logistics from './orders/logistics';
import * as memos from './orders/memos';
import * as orderActions from './orders/orderActions';
import * as orderList from './orders/orderList';
import * as orderSearch from './orders/orderSearch';
import * as orders from './orders/orderStore';
import * as printing from './orders/printing';
import * as quantities from './orders/quantities';
import * as rebates from './orders/rebates';
import * as receivingNotes from './orders/receivingNotes';
import * as returnActions from './orders/returnActions';
import * as returnForm from './orders/returnForm';
import * as returns from './orders/returns';
import * as statusCounts from './orders/statusCounts';
import * as stock from './orders/stock';
import * as ways from './orders/ways';
import * as bankAccounts from './payments/bankAccounts';
import * as cmb from './payments/cmb';
import * as expenseOrders from './payments/expenseOrders';
import * as funds from './payments/funds';
import * as handOver from './payments/handOver';
import * as invoiceProfiles from './payments/invoiceProfiles';
import * as payForm from './payments/payForm';
import * as payments from './payments/payments';
import * as points from './payments/points';
import * as provider from './payments/provider';
import * as rebateVouchers from './payments/rebateVouchers';
import * as refunds from './payments/refunds';
import * as signedCards from './payments/signedCards';
import * as withdrawals from './payments/withdrawals';
import * as accounts from './people/accounts';
import * as addresses from './people/addresses';
import * as addressProofs from './people/addressProofs';
import * as captchas from './people/captchas';
import * as channel from './people/channel';
import * as codes from './people/codes';
import * as company from './people/company';
import * as contacts from './people/contacts';
import * as customerRecords from './people/customerRecords';
import * as customers from './people/customers';
import * as joinApplications from './people/joinApplications';
import * as merchants from './people/merchants';
import * as phone from './people/phone';
import * as recovery from './people/recovery';
import * as registration from './people/registration';
import * as relations from './people/relations';
import * as session from './people/session';
import * as wechat from './people/wechat';
import * as bulletins from './tenant/bulletins';
import * as businessStatistics from './tenant/businessStatistics';
import * as codePictures from './tenant/codePictures';
import * as corporation from './tenant/corporation';
import * as files from './tenant/files';
import * as help from './tenant/help';
import * as masterData from './tenant/masterData';
import * as notices from './tenant/notices';
import * as orderStatistics from './tenant/orderStatistics';
import * as statistics from './tenant/statistics';
import * as tenant from './tenant/tenant';
import * as texts from './tenant/texts';
import * as warehouses from './tenant/warehouses';

/**
 * The record families. Each is a module with its `seed` and, where it is asked, its `endpoints`;
 * what `seed` returns stands in the world under the family's name.
 */
const families = {
  company,
  relations,
  channel,
  customers,
  customerRecords,
  merchants,
  contacts,
  addresses,
  masterData,
  warehouses,
  accounts,
  session,
  codes,
  captchas,
  recovery,
  addressProofs,
  registration,
  joinApplications,
  tenant,
  texts,
  notices,
  help,
  codePictures,
  bulletins,
  orderStatistics,
  businessStatistics,
  corporation,
  statistics,
  wechat,
  catalogue,
  classes,
  newProducts,
  specTemplates,
  units,
  managerProducts,
  priceLists,
  stockLevels,
  cart,
  pictures,
  draftOrder,
  orders,
  orderActions,
  orderList,
  orderSearch,
  statusCounts,
  deliveryActions,
  deliveryForm,
  printing,
  deliveries,
  receivingNotes,
  logistics,
  invoices,
  returns,
  returnForm,
  returnActions,
  checkout,
  memos,
  quantities,
  rebates,
  coupons,
  credit,
  stock,
  ways,
  home,
  promotions,
  packages,
  payments,
  refunds,
  rebateVouchers,
  withdrawals,
  expenseOrders,
  bankAccounts,
  invoiceProfiles,
  payForm,
  funds,
  points,
  provider,
  handOver,
  signedCards,
  cmb,
  files,
  phone,
  documents,
};

/**
 * Taken from the table itself, so that World follows when a family is added or removed. Family
 * modules can import World back without a cycle at run time, as long as they use `import type`.
 */
type Families = typeof families;

/** Makes one endpoint misbehave. */
export interface Fault {
  /** Milliseconds until it answers. */
  delay?: number;
  /** Sent in place of the true answer: an envelope, or any text. */
  answer?: Partial<Envelope> | string;
  /** The connection breaks off without an answer. */
  silent?: boolean;
}

/**
 * Each family's slot has the type that its seed returns: texts seeds `{ language: 'zh-cn' }`, so
 * `world.texts.language` is a string. To give a family more state, extend its seed; nothing needs
 * to be declared here. The members below belong to no family.
 */
export type World = { [Name in keyof Families]: ReturnType<Families[Name]['seed']> } & {
  /** By the endpoint's constant. */
  faults: Map<string, Fault>;
  /** Tells the developer what a phone or a screen would show him, such as a check code. */
  report: (line: string) => void;
};

/**
 * Every call seeds afresh, so two worlds share no records, and what one test or server changes
 * does not show in another.
 */
export function createWorld(): World {
  // A seed may hand out objects that its module keeps, and handlers change state in place, as when
  // a warehouse is pushed or spliced. Without the clone such changes would reach the module's data
  // and the next world. Seeds must therefore return plain data: structuredClone throws on
  // functions and promises and strips class instances of their prototype, though Map, Set and Date
  // survive.
  const states = Object.entries(families).map(([name, family]) => [name, structuredClone(family.seed())]);
  // The compiler cannot check this against World, because Object.fromEntries gives up the types
  // here. The last two members come after the spread and would win over a family of the same name.
  // Reports go nowhere until somebody replaces `report`.
  return { ...Object.fromEntries(states), faults: new Map(), report: () => {} };
}

/**
 * Built once, on import, and usable with any world, since handlers get theirs as an argument. The
 * order is that of the table, then of each module's own list. A family without endpoints adds
 * nothing.
 */
export const endpoints: Endpoint[] = Object.values(families).flatMap((family) =>
  'endpoints' in family ? family.endpoints : [],
);
