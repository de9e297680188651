import type { Currency } from '../../records/unit';
import { clientele, type Profile } from './clientele';

/** A business unit that sells, or one organisation of it. */
export interface Shop {
  bizId: number;
  bizName: string;
  saleOrgId: number;
  orgName?: string;
  currency: Currency;
  /** What one yuan of the catalogue's prices costs here; 1 unless said. */
  priceRate?: number;
}

/** A dealer's trade relation with a shop, and its terms. */
export interface Relation extends Shop {
  id: number;
  departmentId?: number | null;
  productGroupId?: number | null;
  transactionTypeId?: number | null;
  /** False: nobody orders in it. */
  activate?: boolean;
}

/** A tenant: one supplier, or a platform on which several sell. */
export interface Company {
  corpId: number;
  /** The company key, as in `comKey`. */
  alias: string;
  name: string;
  /** 1 one business unit, 2 several; 3 and 4 the same with several organisations. */
  bizMode: number;
  units: Shop[];
}

/** A dealer that buys from a company. */
export interface Customer extends Profile {
  agentId: number;
  corpId: number;
  name: string;
  relations: Relation[];
}

const yuan: Currency = { id: 1, currTypeSign: '￥', moneyDigit: 2, moneyRount: 0 };
const rupiah: Currency = { id: 4, currTypeSign: 'Rp', moneyDigit: 0, moneyRount: 0 };
const drinks: Shop = { bizId: 11, bizName: '沅禾酒水食品', saleOrgId: 110, currency: yuan };
const groceries: Shop = { bizId: 12, bizName: '临浦粮油调味', orgName: '杭州总部', saleOrgId: 120, currency: yuan };
const groceriesAbroad: Shop = {
  ...groceries,
  saleOrgId: 121,
  orgName: '雅加达分公司',
  currency: rupiah,
  priceRate: 2200,
};

const company = (corpId: number, alias: string, name: string, bizMode: number, units: Company['units']): Company => ({
  corpId,
  alias,
  name,
  bizMode,
  units,
});

/** A tenant that has just registered: it has nothing to sell yet. */
export function newCompany(companies: Company[], alias: string, name: string): Company {
  const next = (ids: number[]) => Math.max(...ids) + 1;
  const units = companies.flatMap((one) => one.units);
  const bizId = next(units.map((shop) => shop.bizId));
  const saleOrgId = next(units.map((shop) => shop.saleOrgId));
  const corpId = next(companies.map((one) => one.corpId));
  return company(corpId, alias, name, 1, [{ bizId, bizName: name, saleOrgId, currency: { ...yuan } }]);
}

const customer = (agentId: number, corpId: number, name: string, ...shops: Shop[]): Customer => ({
  agentId,
  corpId,
  name,
  ...clientele.get(name)!,
  relations: shops.map((shop, index) => ({ id: agentId * 10 + index, ...shop, currency: { ...shop.currency } })),
});

const known = [
  customer(2001, 1001, '绍兴市柯桥区百味源副食商行', drinks),
  customer(2002, 1001, '宁波海曙鼎泰来酒业经营部', drinks),
  customer(2003, 1002, '嘉兴市南湖区万家惠连锁超市有限公司', drinks, groceries, groceriesAbroad),
  customer(2004, 1001, '体验客户', drinks),
];

const others = [...clientele.keys()]
  .slice(known.length)
  .map((name, index) => customer(2005 + index, 1001, name, drinks));

/** Some of them also buy on the platform. */
const onPlatform = [...clientele.keys()]
  .slice(8, 20)
  .map((name, index) => customer(2101 + index, 1002, name, ...(index % 3 ? [groceries] : [drinks, groceries])));

export const seed = () => ({
  companies: [
    company(1001, 'yuanhe', '杭州沅禾酒水食品贸易有限公司', 1, [drinks]),
    company(1002, 'norvale', '诺谷联合订货平台', 4, [drinks, groceries]),
  ],
  customers: [...known, ...others, ...onPlatform],
});
