/*
 * Asks the server, one check after another, whether an order may be submitted, and puts doubtful
 * cases to the user. The checks of stock and of credit across several businesses come from the
 * shared order checks; minimums and the credit of a single business are handled here. Each check
 * resolves to true or false and shows its own message, so the caller only has to stop on false.
 */
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { actsForCompany } from '../../app/session';
import { creditVerdict } from '../../records/credit';
import type { Order } from '../../records/order';
import { fetchCredit, isInStock, isWithinCredits, refuseCredit } from '../../services/documents/orderChecks';
import { signedMoney } from '../../services/goods/productView';
import { confirm, dialog, showError, texts } from '../../services/ui';
import { pricedBy } from './amounts';
import type { Sending } from './submitRules';

const t = texts('pages', 'mayBeSent');

async function reachesMinimums({ oOrderDetails }: Order): Promise<boolean> {
  const reply = await rest.postData<{ isQuanExceed?: boolean; message?: string } | null>({
    url: router.HTTP_ORDER_GETCHECKMINQUANTITY,
    params: { ods: oOrderDetails },
    showPreloader: true,
    error: showError,
  });
  // A failed request counts as a refusal, so an order is not sent unchecked.
  if (reply?.code !== 200) return false;
  // A successful reply without data names no shortfall and passes.
  const { isQuanExceed, message = '' } = reply.data ?? {};
  if (!isQuanExceed) return true;
  // Someone acting for the company may go on regardless; others get a dialog with one button and
  // the order is held back.
  if (actsForCompany()) return confirm(t('{0}，是否继续？', message));
  await dialog({
    kind: 'error',
    title: t('提示信息'),
    text: message,
    buttons: [{ text: t('我再改改'), value: true, strong: true }],
  });
  return false;
}

async function isWithinCredit(order: Order): Promise<boolean> {
  const found = await fetchCredit(order);
  // Nothing found means that the credit couldn't be learned, and the order is held back.
  if (!found) return false;
  const { isControlled, code, credit } = found;
  if (!isControlled) return true;
  // The verdict weighs the server's code and the credit against what is to be paid for the order.
  switch (creditVerdict(code, credit, order.fPayMoney)) {
    case 'passes':
      return true;
    case 'asks':
      return confirm(
        t(
          '您的信用额度为：{0}，当前余额是：{1}，该订单提交会超出信用余额，是否确认提交该订单？',
          signedMoney(credit.line, pricedBy(order)),
          signedMoney(credit.balance, pricedBy(order)),
        ),
      );
    case 'blocks':
      await refuseCredit(credit, pricedBy(order));
      return false;
    case 'unknown':
      // The answer is ignored: without a known rule the order is not sent either way.
      await confirm(t('获取业务选项失败'));
      return false;
  }
}

/**
 * Whether the order keeps to minimums, stock and credit. Where the server leaves it to the user, he is asked. An order that
 * was saved before doesn't come by here when it is submitted from its details or a list.
 */
export async function mayBeSent(order: Order, sending: Sending): Promise<boolean> {
  // The checks run in turn and stop at the first refusal, so the user isn't asked about credit for
  // an order that lacks stock. An order with a cOrderNo is checked as MODIFY whatever the sending
  // is. Its bizId decides between one business's credit and that of several.
  return (
    (await reachesMinimums(order)) &&
    (await isInStock(order, order.cOrderNo ? 'MODIFY' : sending.toUpperCase())) &&
    (await (order.bizId ? isWithinCredit(order) : isWithinCredits(order)))
  );
}
