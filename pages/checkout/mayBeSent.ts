import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { isManager } from '../../app/session';
import { creditVerdict } from '../../records/credit';
import type { Order } from '../../records/order';
import { fetchCredit, isInStock, refuseCredit } from '../../services/documents/orderChecks';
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
  if (reply?.code !== 200) return false;
  const { isQuanExceed, message = '' } = reply.data ?? {};
  if (!isQuanExceed) return true;
  if (isManager()) return confirm(t('{0}，是否继续？', message));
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
  if (!found) return false;
  const { isControlled, code, credit } = found;
  if (!isControlled) return true;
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
      await confirm(t('获取业务选项失败'));
      return false;
  }
}

interface BizCredit {
  cusCreCtl?: boolean;
  cusCreLine?: number | null;
  creditValue?: number | null;
}

/** Each business grants a credit of its own, and the whole order must fit into it. */
async function isWithinCredits({ oOrderBizGroups, oAgent, fPayMoney }: Order): Promise<boolean> {
  const bizIds = [...new Set(oOrderBizGroups.map(({ bizId }) => bizId))];
  const reply = await rest.postData<{ value?: unknown } & Record<string, unknown>>({
    url: router.HTTP_AGENT_ISCREDITCTRLUSE,
    params: { queryVo: { bizIds, agentId: oAgent.id } },
    showPreloader: true,
    error: showError,
  });
  if (reply?.code !== 200 || !reply.data) return false;
  const { value, ...entries } = reply.data;
  const tips: string[] = [];
  let isBlocked = false;
  for (const [key, entry] of Object.entries(entries)) {
    const { cusCreCtl, cusCreLine, creditValue } = (entry ?? {}) as BizCredit;
    if (!cusCreCtl) continue;
    const credit = { line: cusCreLine || 0, balance: creditValue || 0 };
    const business = { bizId: Number(key) };
    const verdict = creditVerdict(value, credit, fPayMoney);
    if (verdict === 'asks') {
      const name = oOrderBizGroups.find(({ bizId }) => String(bizId) === key)?.bizName ?? '';
      const [line, balance] = [signedMoney(credit.line, business), signedMoney(credit.balance, business)];
      tips.push(t('{0}信用额度是:{1},当前余额是:{2}', name, line, balance));
    } else if (verdict === 'blocks') {
      isBlocked = true;
      await refuseCredit(credit, business);
    }
  }
  if (isBlocked) return false;
  return tips.length === 0 || confirm(t('{0},该订单提交会超出信用余额，是否仍然提交该订单？', tips.join(',')));
}

/** Whether the order keeps to minimums, stock and credit. Where the server leaves it to the user, he is asked. */
export async function mayBeSent(order: Order, sending: Sending): Promise<boolean> {
  return (
    (await reachesMinimums(order)) &&
    (await isInStock(order, order.cOrderNo ? 'MODIFY' : sending.toUpperCase())) &&
    (await (order.bizId ? isWithinCredit(order) : isWithinCredits(order)))
  );
}
