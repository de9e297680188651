/*
 * Runs the payment rules through a running server, with one client signed in as a dealer and
 * another as a manager. Requests change the ledger, and the results are read back either through
 * further requests or straight from server.world, which the tests can also alter. Most amounts
 * turn on one seeded order, of which 1052 is still open at the start, and on the seeded vouchers
 * of the same customer.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { format, router } from '../../app/router';
import type { ExpenseOrder } from '../../records/expenseOrder';
import type { Order } from '../../records/order';
import type { PaymentDetail, PaymentVoucher } from '../../records/payment';
import { type RunningServer, startServer } from '../startServer';
import { testClient } from '../testClient';
import { moneyOf, release } from './ledger';

const grocer = 2001;
const orderNo = 'XSDD-2001-0004'; // 1252 to pay, 200 of it waits for confirmation
let server: RunningServer;
let dealer: ReturnType<typeof testClient>;
let manager: ReturnType<typeof testClient>;

// Every test changes the ledger, so each starts a server of its own and signs in anew.
beforeEach(async () => {
  server = await startServer();
  dealer = testClient(server.url);
  manager = testClient(server.url);
  await dealer.login('dealer');
  await manager.login('manager');
});
afterEach(() => server.close());

const save = (pv: Partial<PaymentVoucher>) =>
  dealer.post<PaymentDetail>(router.HTTP_PAYMENT_SAVE, { pv: { agent: grocer, iPayType: 2, ...pv } });
const detail = async (cPayNo: string) =>
  (await dealer.get<PaymentDetail>(router.HTTP_PAYMENT_GETPAYMENTDETAIL, { cPayNo })).data;
const status = async () =>
  (await dealer.get<Order>(router.HTTP_ORDER_GETDETAILFLOW, { cOrderNo: orderNo })).data.cPayStatusCode;
/**
 * What the customer has prepaid and not used, then his credit.
 */
const funds = async () => {
  const { data } = await dealer.get<Record<string, number>>(router.HTTP_PAYMENT_GETAGENTFUND);
  return [data.iPayNotUsedAmount!, data.iCreditValue!] as const;
};
/**
 * The memo is sent with each action, but of the three used here only the rejection stores it.
 */
const act = (path: string, paymentId: number) => manager.post(path, { paymentId, cMemo: '未到账' });

describe('the ledger', () => {
  it('follows a transfer from its record to its confirmation and back', async () => {
    const [prepaid, credit] = await funds();
    expect(await status()).toBe('CONFIRMPAYMENT');
    // 200 of the 1252 is waiting already, so 1052 of these 1100 goes into the order and 48 is left
    // over. With nothing more to pay, the status turns to the one for a document that is wholly
    // covered but unconfirmed.
    const { data: voucher } = await save({ iAmount: '1100', cOrderNo: orderNo });
    expect(await status()).toBe('CONFIRMPAYMENT_ALL');
    // Credit is free once the money has come; what the order doesn't need is a prepayment.
    expect(await funds()).toEqual([prepaid, credit]);
    await act(router.HTTP_PAYMENT_CONFIRM, voucher.id);
    expect(await funds()).toEqual([prepaid + 48, credit + 1052]);
    expect(await detail(voucher.cPayNo)).toMatchObject({ iUsedMoney: 1052, iNotUsedMoney: 48 });
    // A confirmed voucher can't be rejected directly; it has to go back to waiting first.
    await act(router.HTTP_PAYMENT_BACK, voucher.id);
    await act(router.HTTP_PAYMENT_OPPOSE, voucher.id);
    // The use is still listed after the rejection, but as cancelled, and the order no longer
    // counts it.
    expect(await detail(voucher.cPayNo)).toMatchObject({
      cRejectMemo: '未到账',
      lsPaymentVerifications: [{ cStatus: 'CANCEL' }],
    });
    expect([await status(), ...(await funds())]).toEqual(['CONFIRMPAYMENT', prepaid, credit]);
    await dealer.post(router.HTTP_PAYMENT_DEL, { paymentId: voucher.id });
    expect(await detail(voucher.cPayNo)).toBeNull();
  });

  it('pays documents from prepayments, never with more than there is; a rejected order gives the money back', async () => {
    const [before] = await funds();
    const { data: free } = await dealer.get<PaymentDetail[]>(router.HTTP_PAYMENT_GETNOTUSEDPAYMENTSBYORG, {
      agentid: grocer,
      voucherNos: orderNo,
    });
    const pay = (...parts: [PaymentDetail, number][]) =>
      dealer.post(router.HTTP_PAYMENT_SAVEORDERBALANCE, {
        ordernos: orderNo,
        paymentVerifies: JSON.stringify(
          parts.map(([{ id }, iAmount]) => ({ id, iPaymentId: id, iAmount: String(iAmount) })),
        ),
      });
    // Both vouchers must have enough left for the amounts below, or the second refusal would come
    // from a voucher's limit and not from the order's.
    const [one, other] = free.filter(({ iNotUsedMoney }) => Number(iNotUsedMoney) > 500) as [
      PaymentDetail,
      PaymentDetail,
    ];
    // One more than the voucher has left.
    expect(await pay([one, Number(one.iNotUsedMoney) + 1])).toMatchObject({ code: 999 });
    // Each voucher could give 600, but 1200 is more than the 1052 that the order needs.
    expect(await pay([one, 600], [other, 600])).toMatchObject({ code: 999 });
    expect(await pay([one, 500], [other, 552])).toMatchObject({ code: 200 });
    // Exactly 1052 is gone, so the two refused attempts booked nothing.
    expect(await funds()).toMatchObject([before - 1052, expect.anything()]);
    expect(moneyOf(server.world, orderNo)).toMatchObject({ paid: 1052, unconfirmed: 200, unpaid: 0 });
    const order = server.world.orders.find(({ cOrderNo }) => cOrderNo === orderNo)!;
    // The order now costs 1000 while 1252 stands against it. The excess of 252 is taken from the
    // latest use, which drops from 552 to 300; with the other 500 that makes 800 paid.
    order.fPayMoney = 1000;
    release(server.world, orderNo);
    expect(moneyOf(server.world, orderNo)).toMatchObject({ paid: 800, unconfirmed: 200, unpaid: 0 });
    expect((await funds())[0]).toBe(before - 800);
    // The uses stay in the ledger, but those in a rejected order bind no money.
    order.cStatusCode = 'OPPOSE';
    expect((await funds())[0]).toBe(before);
  });

  it('moves what was paid for an order to its delivery', async () => {
    const cDeliveryNo = 'FHDD-2001-0001';
    const { data } = await dealer.get<{ id: number; iAmount: number }[]>(router.HTTP_PAYMENT_GETPVFLISTBYORDER, {
      cDeliveryNo,
    });
    // Taken before the move, to show that the order's sums don't change: money at a delivery
    // counts for its order as well.
    const order = moneyOf(server.world, 'XSDD-2001-0001');
    const pvfJson = JSON.stringify([{ id: data[0]!.id, iAmount: '572' }]);
    await dealer.post(router.HTTP_BASE_SAVEPVFORDERTODELIVERY, { pvfJson, cDeliveryNo });
    // 300 was there from the seed, and 572 has come from the order.
    expect(moneyOf(server.world, cDeliveryNo)).toMatchObject({ paid: 872, unpaid: 0, status: 'FINISHPAYMENT' });
    expect(moneyOf(server.world, 'XSDD-2001-0001')).toEqual(order);
  });

  it('tells how far an expense order is paid', async () => {
    const load = (number: string) => dealer.get<ExpenseOrder>(format(router.HTTP_EXPENSEORDER_LOAD, number));
    expect((await load('FYD-2001-0001')).data).toMatchObject({ payStatusCode: 'PARTPAYMENT', confirmPrice: 300 });
    expect(await load('FYD-2002-0001')).toMatchObject({ code: 999 });
  });

  it('offers none of a payment’s buttons for a refund', async () => {
    const [waiting, confirmed] = [await detail('TK-2001-0008'), await detail('TK-2001-0007')];
    expect([waiting.iPayMentStatusCode, confirmed.iPayMentStatusCode]).toEqual([4, 2]);
    // Collects by name prefix, so a button added later under isShow is checked too.
    const offered = [waiting, confirmed].flatMap((refund) =>
      Object.entries(refund).filter(([name, value]) => name.startsWith('isShow') && value),
    );
    expect(offered).toEqual([]);
  });

  it('lets only managers decide on expense orders, refunds and rebates, each in its state', async () => {
    const audit = { _method: 'PUT', _data: ['FYD-2001-0002'] };
    const refund = { cPayNo: 'TK-2001-0008' };
    const rebate = format(router.HTTP_REBATE_BACK, 'FL-2001-8007');
    expect(await dealer.post(router.HTTP_EXPENSEORDER_CONFIRM, audit)).toMatchObject({ code: 999 });
    expect(await dealer.post(router.HTTP_REFUND_CONFIRM, refund)).toMatchObject({ code: 999 });
    // Voucher 8 is the waiting refund. Deleting looks among payments alone and doesn't find it.
    expect(await dealer.post(router.HTTP_PAYMENT_DEL, { paymentId: 8 })).toMatchObject({ code: 999 });
    expect(await manager.post(rebate, {})).toMatchObject({ code: 999 });
    expect(await manager.post(router.HTTP_EXPENSEORDER_CONFIRM, audit)).toMatchObject({ code: 200 });
    // The first confirmation has moved the order on, so the same request is refused now.
    expect(await manager.post(router.HTTP_EXPENSEORDER_CONFIRM, audit)).toMatchObject({ code: 999 });
  });
});
