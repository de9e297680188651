/*
 * Keeps the remarks on an order, stored in the order itself with the newest first. Adding and
 * modifying both check the length before they look up the order.
 */
import { router } from '../../app/router';
import type { Order, OrderMemo } from '../../records/order';
import { now } from '../dates';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import { findOrder, toReply } from './orderStore';

export const seed = () => ({});

const MOST = 255;

/** Adds what somebody has to say about an order. */
export function addMemo({ asker }: Pick<Call, 'asker'>, order: Order, cRemark: string): void {
  const { userId, fullName } = asker.account.user;
  const memos = order.oOrderMemos ?? [];
  const memo: OrderMemo = {
    id: nextId(memos),
    cVoucherNo: order.cOrderNo,
    iUserId: userId,
    cRemark,
    dModified: now(),
    bEnable: true,
    oUser: { cFullName: fullName },
  };
  // Puts the new memo in front by building a new array, which also covers an order that had none.
  order.oOrderMemos = [memo, ...memos];
}

interface Written {
  cOrderNo: string;
  cRemark: string;
  iMemoId?: number;
}

function checkLength({ cRemark = '' }: Written): void {
  // Exactly 255 characters still pass; a missing remark counts as empty.
  if (cRemark.length > MOST) throw refuse('字符长度不能大于255!');
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_ORDER_FINDORDERMEMOS, (call) => toReply(call, findOrder(call, call.query.cOrderNo)).oOrderMemos),

  post<Written>(router.HTTP_ORDER_ADDORDERMEMO, (call) => {
    checkLength(call.body);
    if (!call.body.cRemark?.trim()) throw refuse('请输入留言!');
    addMemo(call, findOrder(call, call.body.cOrderNo), call.body.cRemark);
  }),

  post<Written>(router.HTTP_ORDER_MODIFYORDERMEMO, (call) => {
    checkLength(call.body);
    const { cOrderNo, cRemark, iMemoId } = call.body;
    const order = findOrder(call, cOrderNo);
    const memo = order.oOrderMemos?.find(({ id }) => id === Number(iMemoId));
    // A memo that doesn't exist has no user id either, so it gets the same refusal as somebody
    // else's.
    if (memo?.iUserId !== call.asker.account.user.userId) throw refuse('该条留言不可编辑!');
    // Unlike adding, editing accepts an empty remark and stores it as null.
    Object.assign(memo, { cRemark: cRemark || null, dModified: now() });
  }),
];
