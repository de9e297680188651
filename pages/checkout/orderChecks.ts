/*
 * Decides whether an order may be submitted by asking the server about minimum quantities, stock
 * and credit, in that order. Each check sends its own request, reads the reply and resolves to
 * true or false; where the rule leaves room, the result is the user's answer. A failed request
 * counts as a refusal. For credit there are two ways, one for an order of a single business and
 * one that goes through the businesses of the order, and both rely on creditVerdict.
 */
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { session } from '../../app/session';
import type { Order } from '../../records/order';
import { busy, confirm, dialog, showError, texts, toast } from '../../services/ui';
import { isManager } from './conditions';
import { type Credit, creditVerdict, type Sending, stockRows } from './submitRules';

const t = texts('pages', 'orderChecks');

/** How much of a refusal fits into a toast. */
const SHORT = 80;

/**
 * Resolves to the user's answer, so its result can be returned as the outcome of a check.
 */
const askUser = (message: string) => confirm(message, { title: t('提示信息') });

async function reachesMinimums({ oOrderDetails }: Order): Promise<boolean> {
  const reply = await rest.postData<{ isQuanExceed?: boolean; message?: string }>({
    url: router.HTTP_ORDER_GETCHECKMINQUANTITY,
    params: { ods: oOrderDetails },
    showPreloader: true,
    error: showError,
  });
  if (reply?.code !== 200) return false;
  const { isQuanExceed, message = '' } = reply.data;
  if (!isQuanExceed) return true;
  // A manager may override the minimum; anyone else gets a dialog with a single button and has to
  // change the order.
  if (isManager()) return askUser(t('{0}，是否继续？', message));
  await dialog({
    kind: 'error',
    title: t('提示信息'),
    text: message,
    buttons: [{ text: t('我再改改'), value: true, strong: true }],
  });
  return false;
}

async function isInStock(order: Order, sending: Sending): Promise<boolean> {
  // An order that already has a number is checked as a modification, whatever kind of sending was
  // asked for.
  const action = order.cOrderNo ? 'MODIFY' : sending.toUpperCase();
  const reply = await rest.postData<{ isControl?: boolean | string; isExceed?: boolean; message?: string }>({
    url: format(router.HTTP_ORDER_GETEXCEEDINVENTORYORDER, action, order.cOrderNo ?? ''),
    params: { productJson: stockRows(order) },
    showPreloader: true,
    error: showError,
  });
  // Without data the kind of control is unknown, and the order is held back.
  if (!reply?.data) return false;
  const { isControl, isExceed, message = '' } = reply.data;
  // The server may send a boolean or a text, so both are compared as text. With 'none' stock
  // doesn't matter, with 'false' a shortage is put to the user, with 'true' it stops the order; a
  // missing value ends in the default and refuses.
  switch (String(isControl)) {
    case 'none':
      return true;
    case 'false':
      return !isExceed || askUser(message);
    case 'true':
      // A message of 100 characters is cut to 80 and gets three dots; one of exactly 80 is shown
      // whole.
      if (isExceed) toast(message.length > SHORT ? `${message.slice(0, SHORT)}...` : message, 'tips');
      return !isExceed;
    default:
      return false;
  }
}

/**
 * Only informs: it resolves once the dialog is done, and the callers return the refusal
 * themselves.
 */
async function refuseCredit({ line, balance }: Credit): Promise<void> {
  await dialog({
    kind: 'warning',
    title: t('提示信息'),
    text: t('您的信用额度是:{0},当前余额是:{1},该订单提交会超出信用余额，不能提交该订单!', line, balance),
    note: t('您还可以'),
    buttons: [{ text: t('我知道了'), value: true, strong: true }],
  });
}

interface CreditControl {
  creditCtrl?: boolean;
  /** What happens to an order that exceeds the credit. */
  value?: unknown;
  /**
   * The agent's present credit value, which may be newer than the one held in the order.
   */
  oAgent?: { iCreditValue?: number | null } | null;
}

async function isWithinCredit({ bizId, salesOrgId, oAgent, fPayMoney }: Order): Promise<boolean> {
  const reply = await busy(
    rest.getJSON<CreditControl | null>({
      url: router.HTTP_AGENT_CREDITCTRLUSE,
      params: { bizId, orgId: salesOrgId, _t: Math.random(), ...(session.corpUser && { iAgentId: oAgent.id }) },
      isAwaited: true,
      error: showError,
    }),
  );
  if (reply?.code !== 200 || !reply.data) return false;
  // Where the reply carries oldData, that is read in preference to the reply itself.
  const { creditCtrl, value, oAgent: current } = (reply.oldData ?? reply).data!;
  if (!creditCtrl) return true;
  // The balance just fetched goes first, even when it is 0. If it is null or missing, the order's
  // own value is used, and 0 if there is none either.
  const credit = { line: oAgent.iCusCreLine || 0, balance: current?.iCreditValue ?? (oAgent.iCreditValue || 0) };
  switch (creditVerdict(value, credit, fPayMoney)) {
    case 'passes':
      return true;
    case 'asks':
      return askUser(
        t(
          '您的信用额度为：{0}，当前余额是：{1}，该订单提交会超出信用余额，是否确认提交该订单？',
          credit.line,
          credit.balance,
        ),
      );
    case 'blocks':
      await refuseCredit(credit);
      return false;
    case 'unknown':
      // Whatever the user answers, the order is not sent, because no rule for exceeding the credit
      // is known.
      await askUser(t('获取业务选项失败'));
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
  // Several groups may belong to the same business, which is asked about once.
  const bizIds = [...new Set(oOrderBizGroups.map(({ bizId }) => bizId))];
  const reply = await rest.postData<{ value?: unknown } & Record<string, unknown>>({
    url: router.HTTP_AGENT_ISCREDITCTRLUSE,
    params: { queryVo: { bizIds, agentId: oAgent.id } },
    showPreloader: true,
    error: showError,
  });
  if (reply?.code !== 200 || !reply.data) return false;
  // One value rules over all businesses; the remaining fields are taken as their credits, with the
  // bizId as key.
  const { value, ...entries } = (reply.oldData ?? reply).data;
  const tips: string[] = [];
  let isBlocked = false;
  for (const [key, entry] of Object.entries(entries)) {
    const { cusCreCtl, cusCreLine, creditValue } = (entry ?? {}) as BizCredit;
    // A business that doesn't control credit, or an entry that is null, sets no limit.
    if (!cusCreCtl) continue;
    const credit = { line: cusCreLine || 0, balance: creditValue || 0 };
    const verdict = creditVerdict(value, credit, fPayMoney);
    if (verdict === 'asks') {
      // Object keys are texts, so the bizId is turned into one before comparing. Without a match
      // the name stays empty.
      const name = oOrderBizGroups.find(({ bizId }) => String(bizId) === key)?.bizName ?? '';
      tips.push(t('{0}信用额度是:{1},当前余额是:{2}', name, credit.line, credit.balance));
    } else if (verdict === 'blocks') {
      // The loop goes on after a refusal, so each business that blocks shows its dialog, one after
      // another.
      isBlocked = true;
      await refuseCredit(credit);
    }
  }
  // A block outweighs the open questions, which are then not asked at all.
  if (isBlocked) return false;
  // Businesses that leave it to the user are gathered into one question; with no tips there is
  // nothing to ask and the order passes.
  return tips.length === 0 || askUser(t('{0},该订单提交会超出信用余额，是否仍然提交该订单？', tips.join(',')));
}

/** Whether the order keeps to minimums, stock and credit. Where the server leaves it to the user, he is asked. */
export async function mayBeSent(order: Order, sending: Sending): Promise<boolean> {
  // Each check starts only when the one before has passed, so at the first refusal no further
  // requests or questions follow.
  return (
    (await reachesMinimums(order)) &&
    (await isInStock(order, sending)) &&
    (await (order.bizId ? isWithinCredit(order) : isWithinCredits(order)))
  );
}
