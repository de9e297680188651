import { option, unitOption } from '../../../app/options';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { creditVerdict } from '../../../records/credit';
import type { Order } from '../../../records/order';
import type { Unmasked } from '../../../records/shown';
import { fetchCredit, isInStock, isWithinCredits, refuseCredit } from '../../../services/documents/orderChecks';
import { signedMoney } from '../../../services/goods/productView';
import { confirm, texts, toast } from '../../../services/ui';

const t = texts('pages', 'confirmOrder');

/** Whether the customer's credit covers the order, or need not. It is compared with the true amount. */
async function isWithinCredit(order: Order): Promise<boolean> {
  const found = await fetchCredit(order);
  if (!found) return false;
  const { isControlled, credit } = found;
  if (!isControlled) return true;
  switch (creditVerdict(unitOption(order.bizId, 'CREDITWORTHREMIND'), credit, order.fPayMoney)) {
    case 'passes':
      return true;
    case 'asks':
      return confirm(
        t(
          '您的信用额度为：{0}，当前余额是：{1}，该订单提交会超出信用额度，是否确认提交该订单？',
          signedMoney(credit.line, order),
          signedMoney(credit.balance, order),
        ),
      );
    case 'blocks':
      await refuseCredit(credit, order);
      return false;
    case 'unknown':
      // An order from several suppliers belongs to none of them: each one's own rule counts.
      if (!order.bizId && order.oOrderBizGroups?.length) return isWithinCredits(order);
      toast(t('获取业务选项失败'), 'tips');
      return false;
  }
}

/** With `isVerify` the server may ask about prices that have changed since: it answers code 987. */
function send(cOrderNo: string, isVerify: boolean, refused: (reply: { code?: number; message?: string }) => void) {
  return rest.postData({
    url: format(router.HTTP_ORDER_ORDERBATCHCONFIRM, String(isVerify)),
    // The server has always been sent all of this.
    params: { orderNos: [cOrderNo], isVerify, ...(isVerify && { showPreloader: true }) },
    showPreloader: true,
    error: refused,
  });
}

/**
 * Confirms an order that keeps to stock and credit. Answers what has come of it; "stopped": nobody has sent it.
 * Its customer may change it while the manager answers questions: `isStillAsRead` is asked after them.
 */
export async function confirmOrder(
  order: Unmasked<Order>,
  isStillAsRead: () => Promise<boolean>,
): Promise<'confirmed' | 'refused' | 'stopped'> {
  if (!(await isInStock(order, 'CONFIRM')) || !(await isWithinCredit(order)) || !(await isStillAsRead()))
    return 'stopped';
  let question: string | undefined;
  const tell = ({ message }: { message?: string }) => toast(message, 'tips');
  const reply = await send(order.cOrderNo!, true, (refusal) => {
    if (refusal.code === 987 && option('ORDERPRICECHECK')) question = refusal.message;
    else tell(refusal);
  });
  if (reply) return 'confirmed';
  if (question === undefined) return 'refused';
  if (!(await confirm(t('{0}，是否继续确认订单？', question), { ok: t('确认订单') }))) return 'stopped';
  if (!(await isStillAsRead())) return 'stopped';
  return (await send(order.cOrderNo!, false, tell)) ? 'confirmed' : 'refused';
}
