/*
 * Asks the server whether an order may go ahead, by stock and by credit, and puts refusals and
 * doubts to the user. The stock check and the check per business answer with a boolean, false also
 * when no usable reply came. fetchCredit only gathers figures and leaves the verdict to its
 * caller, while isWithinCredits gets a verdict for each controlled business and shows refuseCredit
 * itself.
 */
import { unmasked } from '../../app/reply';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { isStaff } from '../../app/session';
import { type Credit, creditVerdict } from '../../records/credit';
import type { Order } from '../../records/order';
import { type OfUnit, signedMoney } from '../goods/productView';
import { busy, confirm, dialog, showError, texts, toast } from '../ui';

const t = texts('services', 'orderChecks');

/** How much of a refusal fits into a toast. */
const SHORT = 80;

const stockRows = ({ oOrderDetails }: Order) =>
  oOrderDetails.map(({ iProductId, iSKUId, iQuantity, bizId, iStockId = null, stockOrgId, salesOrgId }) => ({
    iProductId,
    iSKUId,
    iQuantity,
    bizId,
    iStockId,
    stockOrgId,
    salesOrgId,
  }));

/** Whether the goods are in stock, for what is about to be done. Where the supplier leaves it to the user, he is asked. */
export async function isInStock(order: Order, action: string): Promise<boolean> {
  const reply = await rest.postData<{ isControl?: boolean | string; isExceed?: boolean; message?: string }>({
    url: format(router.HTTP_ORDER_GETEXCEEDINVENTORYORDER, action, order.cOrderNo ?? ''),
    params: { productJson: stockRows(order) },
    showPreloader: true,
    error: showError,
  });
  // A missing reply or empty data counts as not in stock, so a failed request can't pass as enough
  // goods.
  if (!reply?.data) return false;
  const { isControl, isExceed, message = '' } = reply.data;
  // String() lets true and 'true' meet in one case; a missing isControl becomes 'undefined' and
  // ends in the default, a refusal.
  switch (String(isControl)) {
    case 'none':
      return true;
    case 'false':
      return !isExceed || confirm(message);
    case 'true':
      // A message of 100 characters is cut to its first 80 and three dots; one of exactly 80 stays
      // whole.
      if (isExceed) toast(message.length > SHORT ? `${message.slice(0, SHORT)}...` : message, 'tips');
      return !isExceed;
    default:
      return false;
  }
}

interface CreditControl {
  creditCtrl?: boolean;
  /** What happens to an order that exceeds the credit. */
  value?: unknown;
  oAgent?: { iCreditValue?: number | null } | null;
}

/** What is left of the credit of the order's customer. It has no bounds unless `isControlled`. */
export async function fetchCredit({ bizId, salesOrgId, oAgent }: Order) {
  const reply = await busy(
    rest.getJSON<CreditControl | null>({
      url: router.HTTP_AGENT_CREDITCTRLUSE,
      params: {
        bizId: bizId ?? undefined,
        orgId: salesOrgId ?? undefined,
        _t: Math.random(),
        ...(isStaff() && { iAgentId: oAgent?.id }),
      },
      isAwaited: true,
      error: showError,
    }),
  );
  // Undefined means that nothing is known, which callers must tell apart from isControlled being
  // false.
  if (reply?.code !== 200 || !reply.data) return undefined;
  const { creditCtrl, value, oAgent: current } = unmasked(reply)!;
  // The line comes from the order, the balance first from the reply. With ?? a fresh balance of 0
  // stands even if the order still says 500; only null or undefined falls back to the 500.
  const credit: Credit = {
    line: oAgent?.iCusCreLine || 0,
    balance: current?.iCreditValue ?? (oAgent?.iCreditValue || 0),
  };
  return { isControlled: !!creditCtrl, code: value, credit };
}

/** Tells that an order exceeds its customer's credit. */
export async function refuseCredit({ line, balance }: Credit, order?: OfUnit): Promise<void> {
  await dialog({
    kind: 'warning',
    title: t('提示信息'),
    text: t(
      '您的信用额度是:{0},当前余额是:{1},该订单提交会超出信用余额，不能提交该订单!',
      signedMoney(line, order),
      signedMoney(balance, order),
    ),
    note: t('您还可以'),
    buttons: [{ text: t('我知道了'), value: true, strong: true }],
  });
}

interface BizCredit {
  cusCreCtl?: boolean;
  cusCreLine?: number | null;
  creditValue?: number | null;
}

/** Each business grants a credit of its own, and the whole order must fit into it. */
export async function isWithinCredits({ oOrderBizGroups, oAgent, fPayMoney }: Order): Promise<boolean> {
  const bizIds = [...new Set(oOrderBizGroups.map(({ bizId }) => bizId))];
  const reply = await rest.postData<{ value?: unknown } & Record<string, unknown>>({
    url: router.HTTP_AGENT_ISCREDITCTRLUSE,
    params: { queryVo: { bizIds, agentId: oAgent?.id } },
    showPreloader: true,
    error: showError,
  });
  if (reply?.code !== 200 || !reply.data) return false;
  // The reply keeps value, which goes into every verdict, beside entries keyed by business id;
  // left in, it would be read as one more business.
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
      // The loop goes on after a refusal, so each blocking business gets its own dialog; the tips
      // are then dropped, for no question is asked once something blocks.
      isBlocked = true;
      await refuseCredit(credit, business);
    }
  }
  if (isBlocked) return false;
  return tips.length === 0 || confirm(t('{0},该订单提交会超出信用余额，是否仍然提交该订单？', tips.join(',')));
}
