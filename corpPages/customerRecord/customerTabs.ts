/*
 * Builds the lists beside a customer's record, such as contacts, invoices or points, each as a
 * `CustomerTab` that holds its rows and draws them. `makeTab` looks up the key in `makers` and
 * hands the owner to the function found there. Lists that come in one answer go through
 * `wholeList`, while points have a paged list of their own with the balance above it. Ids, rights
 * and the `update` callback come from the owner, so a tab belongs to the customer it was made for.
 */
import { option } from '../../app/options';
import { fetchPage, fetchRows } from '../../app/query';
import { router } from '../../app/router';
import { settings } from '../../app/settings';
import { open } from '../../app/views';
import { fetchAddresses } from '../../pages/account/addresses/addressRequests';
import { shownAddress } from '../../pages/account/addresses/addressTexts';
import { contactRow } from '../../pages/account/contacts/contactRow';
import { fetchAccounts } from '../../pages/payments/banks/accountRequests';
import { fullCoupon } from '../../pages/payments/coupons/fullCoupon';
import { fetchPoints, pointRow } from '../../pages/payments/funds/Points';
import { deleteInvoice, fetchInvoices } from '../../pages/payments/invoices/invoiceRequests';
import type { AgentInvoice } from '../../records/agentInvoice';
import type { Coupon } from '../../records/coupon';
import type { Numeric } from '../../records/decimal';
import type { PointChange } from '../../records/fund';
import type { ShipToAddress } from '../../records/shipToAddress';
import { sortDefault } from '../../records/sortDefault';
import { accountText } from '../../services/business/bankAccounts';
import { fetchContacts } from '../../services/business/contacts';
import { defaultTag } from '../../services/screens/KeptRecordsScreen';
import {
  confirm,
  empty,
  html,
  icon,
  type ListPage,
  nothing,
  PagedList,
  pagedContent,
  repeat,
  swipeRow,
  type TemplateResult,
  texts,
  toast,
  when,
} from '../../services/ui';

const t = texts('corpPages', 'customerTabs');

/** The customer whose tabs they are, and what the user may do there. */
export interface TabOwner {
  agentId: number;
  /** The editors show it under their titles. */
  customerName?: string;
  /**
   * Where it is missing, the tabs put an empty string into their addresses and requests, not the
   * word "undefined".
   */
  userId?: Numeric;
  /**
   * Read once when a tab is made, so a right that changes later takes effect only with a new tab.
   */
  mayEdit: boolean;
  update: () => void;
}

/** A list beside the customer's record. */
export interface CustomerTab {
  /**
   * Narrowed to what can be used without knowing the type of a row, so that lists of different
   * records fit the same tab.
   */
  list: Pick<PagedList<unknown>, 'rows' | 'restart' | 'refresh'>;
  view: () => TemplateResult;
  /** Begins a new entry; absent where the manager adds none. */
  add?: { label: string; open: () => void };
}

/**
 * What `wholeList` needs of a list. An undefined result of `fetch` is passed on as it is and
 * differs from an empty array, which is a valid list without rows.
 */
interface ListParts<Row> {
  fetch: () => Promise<Row[] | undefined>;
  rows: (rows: Row[]) => TemplateResult;
  icon: TemplateResult;
}

const none = (sign: TemplateResult) => empty({ icon: sign, text: t('啊哦，您还没有相关的信息～') });

/** A list that comes whole. */
function wholeList<Row>({ update }: TabOwner, { fetch, rows, icon: sign }: ListParts<Row>): CustomerTab {
  // The page number is ignored: the first page has all rows, and a `total` equal to their number
  // says that no more follow.
  const list = new PagedList<Row>(async () => {
    const all = await fetch();
    // An empty array is truthy and becomes a page with a total of 0; only undefined goes through
    // without a page around it.
    return all && { rows: all, total: all.length };
  }, update);
  return { list, view: () => pagedContent({ list, rows, empty: none(sign), end: '' }) };
}

const card = (rows: unknown) => html`<section class="card">${rows}</section>`;

function contacts(owner: TabOwner): CustomerTab {
  const { agentId, customerName, mayEdit } = owner;
  // Without `rest` the editor gets no contact id and begins a new one; a row adds its own, as in
  // "?agentId=5&id=7".
  const edit = (rest = '') => open(`pages/contactsNew.html?agentId=${agentId}${rest}`, { customerName });
  return {
    ...wholeList(owner, {
      // The default ones lead.
      fetch: async () => (await fetchContacts(agentId))?.sort((a, b) => Number(!!b.isDefault) - Number(!!a.isDefault)),
      // Without the right to edit, a row gets undefined in place of a handler.
      rows: (people) =>
        card(people.map((person) => contactRow(person, mayEdit ? () => edit(`&id=${person.id}`) : undefined))),
      icon: icon('users-round'),
    }),
    add: { label: t('新增联系人'), open: () => edit() },
  };
}

function addresses(owner: TabOwner): CustomerTab {
  const { agentId, customerName, userId = '', mayEdit } = owner;
  // The address travels as state beside the URL. The customer's own values come after the spread,
  // so they win over fields of the same name in the address; for a new one the spread adds
  // nothing.
  const edit = (rest: string, address?: ShipToAddress) =>
    open(`pages/addr-new.html?agentId=${agentId}&isCorp=true${rest}`, {
      ...address,
      isCorp: true,
      agentId,
      customerName,
    });
  return {
    ...wholeList(owner, {
      fetch: async () => sortDefault(await fetchAddresses(agentId)),
      rows: (all) =>
        card(
          all.map(
            (address) => html`
              <button
                class="cell"
                ?disabled=${!mayEdit}
                @click=${() => edit('', address)}
              >
                <span class="cell-text">
                  <b>${address.receiver}</b> ${when(address.countryCode, () => `+${address.countryCode} `)}${address.mobile}
                  <span class="cell-note pick-note">${defaultTag(address)} ${shownAddress(address)}</span>
                </span>
              </button>`,
          ),
        ),
      icon: icon('map-pin'),
    }),
    add: { label: t('新建收货地址'), open: () => edit(`&newAddress=true&userId=${userId}`) },
  };
}

/**
 * Has no `add`, so accounts can be opened and changed here but not begun.
 */
function accounts(owner: TabOwner): CustomerTab {
  const { agentId, customerName, userId = '', mayEdit } = owner;
  const edit = (id: number) =>
    open(`pages/bankNew.html?id=${id}&agentId=${agentId}&userId=${userId}`, { customerName });
  return wholeList(owner, {
    fetch: async () => sortDefault(await fetchAccounts(agentId, userId)),
    rows: (all) =>
      card(
        all.map(
          (account) => html`
            <button class="cell" ?disabled=${!mayEdit} @click=${() => edit(account.id)}>${accountText(account)}</button>`,
        ),
      ),
    icon: icon('landmark'),
  });
}

/** The types of invoices as this list tells them. Others don't stand in it. */
const invoiceTags = (): Record<string, string | undefined> => ({
  VAT: t('增值'),
  ECPLAIN: t('电子发票'),
  PLAIN: t('普通'),
  sVehicleSalesUnifiedInvoice: t('机动车销售统一发票'),
  NONE: '',
});

/**
 * NONE has neither title nor tax number to show, so it returns early with a single line about its
 * type. Of the others only VAT adds telephone and address.
 */
function invoiceText(invoice: AgentInvoice): TemplateResult {
  const { invoiceType, title, taxNum, content, telephone, detailAddress } = invoice;
  const line = (label: string, value = '') => html`<span class="cell-note pick-note">${label}：${value}</span>`;
  if (invoiceType === 'NONE') return line(t('发票类型'), settings.runtime.env === 'q9x' ? t('收据') : t('线下联系'));
  return html`
    <b>${title}</b> <span class="tag amber">${invoiceTags()[invoiceType]}</span> ${defaultTag(invoice)}
    ${line(t('纳税人识别号'), taxNum)} ${line(t('发票内容'), content)}
    ${when(invoiceType === 'VAT', () => [line(t('营业电话'), telephone), line(t('营业地址'), detailAddress)])}`;
}

function invoices(owner: TabOwner): CustomerTab {
  const { agentId, customerName, userId = '', mayEdit } = owner;
  // Uses `tab`, which is declared further down. That works because this runs only on a tap, when
  // `tab` has long been set.
  const remove = async ({ id }: AgentInvoice) => {
    if (!(await confirm(t('确定要删除此条数据信息吗?'), { title: t('提示信息?') }))) return;
    if (await deleteInvoice(id)) toast(t('删除成功'), 'success');
    // Runs after a failed deletion too, so the list shows what the server has in either case.
    await tab.list.refresh(true);
  };
  // An existing invoice is handed over whole as state, with the ids beside it; a new one has only
  // the ids, in its URL.
  const edit = (invoice: AgentInvoice) =>
    open('pages/invoice.html?isCorp=true', { invoice, customerName, agentId, userId });
  const row = (invoice: AgentInvoice) => html`
    <button class="cell" ?disabled=${!mayEdit} @click=${() => edit(invoice)}>
      <span class="cell-text">${invoiceText(invoice)}</span>
    </button>`;
  const tab: CustomerTab = {
    ...wholeList(owner, {
      fetch: async () => {
        const all = await fetchInvoices(agentId, userId);
        // Tests for the key, not for its text: NONE has an empty text and would be dropped by a
        // check for truth. The filter is skipped when nothing was fetched.
        return sortDefault(all?.filter(({ invoiceType }) => invoiceType in invoiceTags()));
      },
      rows: (all) =>
        card(
          // Keyed: the row after a deleted one must not stay pushed aside in its place.
          repeat(
            all,
            ({ id }) => id,
            (invoice) =>
              mayEdit ? swipeRow(row(invoice), { text: t('删除'), tapped: () => remove(invoice) }) : row(invoice),
          ),
        ),
      icon: icon('receipt-text'),
    }),
    add: {
      label: t('新建发票'),
      open: () => open(`pages/invoice.html?agentId=${agentId}&userId=${userId}&isCorp=true`, { customerName }),
    },
  };
  return tab;
}

/**
 * Pages the changes of the points and fetches the balance along with the first page. It doesn't
 * use `wholeList`, which knows neither later pages nor a head.
 */
function points({ agentId, update }: TabOwner): CustomerTab {
  // With CHANGEREBATE no changes are requested, and the tab consists of the balance alone.
  const hasHistory = option('OPENDIRECTRELATIONMEMBER') !== 'CHANGEREBATE';
  // Kept outside the list because it belongs to no row. The list's fetch writes it and `view`
  // reads it.
  let total: Numeric | undefined;
  const fetchChanges = (page: number): Promise<ListPage<PointChange> | undefined> =>
    fetchPage({ url: router.HTTP_AGENT_LOADAGENTPOINTS, page, pageSize: 15, body: { agentId } });
  const list = new PagedList<PointChange>(async (page) => {
    // Later pages leave the balance as the first one set it.
    if (page > 1) return fetchChanges(page);
    // Both requests start together, and the page waits for the slower one. Without a history an
    // empty page stands in for the second.
    const [points, changes] = await Promise.all([
      fetchPoints(agentId),
      hasHistory ? fetchChanges(page) : { rows: [], total: 0 },
    ]);
    total = points;
    // A missing balance fails the whole page, even if the changes have come. A balance of 0 is a
    // valid one, hence the comparison with undefined here and in the head.
    return points === undefined ? undefined : changes;
  }, update);
  return {
    list,
    view: () =>
      pagedContent({
        list,
        head: total === undefined ? nothing : html`<h2 class="card card-title">${t('可用积分 {0}', total)}</h2>`,
        // With no changes nothing is drawn below the balance; the usual text for an empty list
        // would contradict the points shown above it.
        rows: (changes) => card(changes.map(pointRow)),
        empty: html``,
      }),
  };
}

function coupons(owner: TabOwner): CustomerTab {
  return wholeList(owner, {
    fetch: async () =>
      await fetchRows<Coupon>({ url: router.HTTP_AGENT_COUPONSLIST, body: { agentId: owner.agentId } }),
    // Coupons are drawn one after the other without the shared card around them.
    rows: (all) => html`${all.map(fullCoupon)}`,
    icon: icon('ticket'),
  });
}

/**
 * The keys are the values that `offeredTabs` gives out. `TabKey` is derived from them, so a new
 * list needs its entry here before it can be offered.
 */
const makers = { contacts, addrs: addresses, banks: accounts, invoices, points, coupons };

export type TabKey = keyof typeof makers;

/**
 * Makes a new tab with an unloaded list on each call, and doesn't check whether `offeredTabs`
 * would offer it.
 */
export const makeTab = (key: TabKey, owner: TabOwner): CustomerTab => makers[key](owner);

/** The lists beside a customer's record. Points are shown of customers who deal with the supplier directly. */
export const offeredTabs = (isDirect: boolean): { value: TabKey; text: string }[] => [
  { value: 'contacts', text: t('联系人') },
  { value: 'addrs', text: t('收货地址') },
  { value: 'banks', text: t('银行账户信息') },
  { value: 'invoices', text: t('发票信息') },
  ...(isDirect && ['BOTH', 'USEORDER', 'CHANGEREBATE'].includes(String(option('OPENDIRECTRELATIONMEMBER')))
    ? [{ value: 'points' as const, text: t('积分') }]
    : []),
  ...(option('OPENCOUPONS') && option('AGENTSYNCWMB') ? [{ value: 'coupons' as const, text: t('优惠券') }] : []),
];
