import type { TradeRelation } from '../records/session';
import type { Currency } from '../records/unit';

/** A tenant: one supplier, or a platform on which several sell. */
export interface Company {
  corpId: number;
  /** The company key, as in `comKey`. */
  alias: string;
  name: string;
  /** 1 one business unit, 2 several; 3 and 4 the same with several organisations. */
  bizMode: 1 | 2 | 3 | 4;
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
const drinks = { bizId: 11, bizName: '沅禾酒水食品贸易' };
const groceries = { bizId: 12, bizName: '临浦粮油调味' };

export const seed = () => ({
  companies: [
    { corpId: 1001, alias: 'yuanhe', name: '杭州沅禾酒水食品贸易有限公司', bizMode: 1, units: [drinks] },
    { corpId: 1002, alias: 'norvale', name: '诺谷联合订货平台', bizMode: 2, units: [drinks, groceries] },
  ] as Company[],
  customers: [
    {
      agentId: 2001,
      corpId: 1001,
      name: '绍兴市柯桥区百味源副食商行',
      relations: [{ id: 3001, ...drinks, currency: yuan }],
    },
    {
      agentId: 2002,
      corpId: 1001,
      name: '宁波海曙鼎泰来酒业经营部',
      relations: [{ id: 3002, ...drinks, currency: yuan }],
    },
    {
      agentId: 2003,
      corpId: 1002,
      name: '嘉兴市南湖区万家惠连锁超市有限公司',
      relations: [
        { id: 3003, ...drinks, currency: yuan },
        { id: 3004, ...groceries, currency: yuan },
      ],
    },
  ] as Customer[],
});
