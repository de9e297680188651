/*
 * Builds the ledger that the server starts with: vouchers for three customers and the uses that
 * tie part of their money to documents. One helper adds a voucher and returns it, and a second
 * books its money into a document, so a voucher has to be added before it can be used. Amounts of
 * fully paid orders are read from the seeded orders, which keeps the two in step.
 */
import { FloatCalc } from '../../records/decimal';
import { type PaymentStatus, paymentStatus } from '../../records/payment';
import { daysAgo } from '../dates';
import { seedOrders } from '../orders/orderSeed';
import { type Customer, type Relation, seed as seedCompany } from '../people/company';
import { idOf } from '../tenant/masterData';
import type { Ledger, Use, Voucher } from './ledger';

const { confirmed, waiting, closed } = paymentStatus;

/** The bank accounts between which the transfers went, by customer and by business unit. */
const payerCards: Record<number, number> = { 2001: 2, 2003: 4 };
const payeeCards: Record<number, number> = { 11: 21, 12: 23 };

/** Money of two months, in every state. */
export function seedPayments(): Ledger {
  // Goes by position: the order of the seeded customers decides who gets which vouchers.
  const [grocer, wineShop, chain] = seedCompany().customers as [Customer, Customer, Customer];
  const amounts = new Map(seedOrders().map(({ cOrderNo, fPayMoney }) => [cOrderNo, Number(fPayMoney)]));
  const vouchers: Voucher[] = [];
  const uses: Use[] = [];

  function add(
    { agentId, relations }: Customer,
    days: number,
    iAmount: number,
    iPayMentStatusCode: PaymentStatus = confirmed,
    rest: Partial<Voucher> = {},
    { bizId, saleOrgId }: Relation = relations[0]!,
  ): Voucher {
    // Ids count on across all customers and end up in cPayNo. The tests ask for TK-2001-0007 and
    // TK-2001-0008, so a voucher inserted before those would shift their numbers.
    const id = vouchers.length + 1;
    const isRefund = rest.cPayType === 'REFUND';
    // The rest is spread last and overrides the defaults, which describe a bank transfer.
    const voucher: Voucher = {
      id,
      cPayNo: `${isRefund ? 'TK' : 'SK'}-${agentId}-${String(id).padStart(4, '0')}`,
      cPayType: 'PAYMENT',
      iAgentId: agentId,
      bizId,
      salesOrgId: saleOrgId,
      iAmount,
      iPayType: 2,
      iPayMentStatusCode,
      cVoucherType: 'NORMAL',
      dPayCreateDate: daysAgo(days, '10:24:00'),
      dPayFinishDate: daysAgo(days).slice(0, 10),
      iSettlementId: idOf('settlementWays', '对公转账'),
      iAgentFinanId: payerCards[agentId],
      iCorpFinanId: payeeCards[bizId],
      ...rest,
    };
    vouchers.push(voucher);
    return voucher;
  }

  function use(voucher: Voucher, cVoucherNo: string, iAmount = voucher.iAmount): void {
    uses.push({ id: uses.length + 1, paymentId: voucher.id, cVoucherNo, iAmount, dPayDate: voucher.dPayCreateDate });
  }

  // Adds the voucher only. The caller still has to book its use, or the money would count as free
  // although the voucher names an order.
  const payOrder = (customer: Customer, days: number, cOrderNo: string, amount: number, rest = {}): Voucher =>
    add(customer, days, amount, confirmed, { cOrderNo, ...rest });

  // The nulls take away the settlement way and the bank cards that a transfer gets by default.
  const online: Partial<Voucher> = {
    iPayType: 1,
    iSettlementId: null,
    iAgentFinanId: null,
    iCorpFinanId: null,
    cBuyerAccount: '6228****9017',
    cCyberbankName: '云桥收银台',
  };

  add(grocer, 62, 12_000, confirmed, { cVoucherType: 'QICHU', remark: '期初余额' });
  const prepaid = add(grocer, 41, 5000, confirmed, { remark: '旺季备货预付款' });
  // Leaves 4700 of the 5000 free as long as the expense order is open.
  use(prepaid, 'FYD-2001-0001', 300);
  const [first, second, third] = ['XSDD-2001-0001', 'XSDD-2001-0002', 'XSDD-2001-0003'] as const;
  const whole = payOrder(grocer, 23, first, amounts.get(first)!);
  use(whole, 'FHDD-2001-0001', 300);
  // The payment is split: 300 stands at the delivery, the rest at its order. Together they are the
  // whole voucher, so nothing of it is free.
  use(whole, first, Number(FloatCalc.sub(whole.iAmount, 300)));
  use(payOrder(grocer, 8, second, amounts.get(second)!, online), second);
  use(payOrder(grocer, 3, third, 199.2), third);
  add(grocer, 12, 60.5, confirmed, online);
  // A confirmed refund in this direction adds to what the customer can spend, unlike one that is
  // paid out to him.
  add(grocer, 9, 358.8, confirmed, {
    cPayType: 'REFUND',
    cRefundPayDirection: 'ADVANCE',
    remark: '破损退货',
  });
  add(grocer, 2, 66, waiting, {
    cPayType: 'REFUND',
    cRefundPayDirection: 'ADVANCE',
  });
  // Closed, so it counts neither as used nor as available.
  add(grocer, 5, 3000, closed, { cRejectMemo: '未查到该笔到账，请核对付款账号后重新提交。' });
  const transfer = add(grocer, 1, 200, waiting, { cOrderNo: 'XSDD-2001-0004' });
  use(transfer, 'XSDD-2001-0004');
  add(grocer, 0, 2000, waiting, { remark: '12月预付款' });

  add(wineShop, 15, 800);
  use(add(wineShop, 1, 2310, waiting, { cOrderNo: 'XSDD-2002-0001' }), 'XSDD-2002-0001');

  // One prepayment for each relation, so that the chain's balances can be told apart by business
  // unit.
  for (const relation of chain.relations) add(chain, 20, 6000, confirmed, {}, relation);
  add(chain, 4, 1_234_567.89, waiting, { remark: '年度框架协议首付款' });
  add(chain, 2, 86.4, waiting, {
    cPayType: 'REFUND',
    cRefundPayDirection: 'ADVANCE',
    remark: '南湖店退回的临期饮料',
  });
  return { vouchers, uses };
}
