import type { TradeRelation } from '../records/session';
import type { Currency } from '../records/unit';

/** A tenant: one supplier, or a platform on which several sell. */
export interface Company {
  corpId: number;
  /** The company key, as in `comKey`. */
  alias: string;
  name: string;
  /** 1 one business unit, 2 several; 3 and 4 the same with several organisations. */
  bizMode: number;
  units: { bizId: number; bizName: string }[];
}

/** A dealer that buys from a company. */
export interface Customer {
  agentId: number;
  corpId: number;
  name: string;
  relations: TradeRelation[];
}

const yuan: Currency = { id: 1, currTypeSign: '￥', moneyDigit: 2, moneyRount: 0 };
const drinks = { bizId: 11, bizName: '沅禾酒水食品' };
const groceries = { bizId: 12, bizName: '临浦粮油调味' };

const company = (corpId: number, alias: string, name: string, bizMode: number, units: Company['units']): Company => ({
  corpId,
  alias,
  name,
  bizMode,
  units,
});

const customer = (agentId: number, corpId: number, name: string, ...units: Company['units']): Customer => ({
  agentId,
  corpId,
  name,
  relations: units.map((unit, index) => ({ id: agentId * 10 + index, ...unit, currency: { ...yuan } })),
});

export const seed = () => ({
  companies: [
    company(1001, 'yuanhe', '杭州沅禾酒水食品贸易有限公司', 1, [drinks]),
    company(1002, 'norvale', '诺谷联合订货平台', 2, [drinks, groceries]),
  ],
  customers: [
    customer(2001, 1001, '绍兴市柯桥区百味源副食商行', drinks),
    customer(2002, 1001, '宁波海曙鼎泰来酒业经营部', drinks),
    customer(2003, 1002, '嘉兴市南湖区万家惠连锁超市有限公司', drinks, groceries),
    customer(2004, 1001, '体验客户', drinks),
  ],
});
