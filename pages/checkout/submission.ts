import { toPage, unmasked } from '../../app/reply';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { actsForCompany, isLoggedIn } from '../../app/session';
import type { Order, OrderRow } from '../../records/order';
import { remarkProblem } from '../../records/remark';
import { startOf } from '../../services/documents/list/searching';
import { hasMemo } from '../../services/documents/memos';
import type { StoredDocument } from '../../services/documents/StoredDocument';
import { filesWithIdsOf, linesWithIdsOf, withIdOf } from '../../services/documents/storedIds';
import { unitSettings } from '../../services/goods/unitSettings';
import { busy, confirm, dialog, texts, toast } from '../../services/ui';
import { checkDetails } from './lines/lineQuantities';
import { mayBeSent } from './mayBeSent';
import { messageView } from './messageView';
import { type Sending, toSend } from './submitRules';

const t = texts('pages', 'submission');

const complete = (order: Order): Order =>
  toSend({ ...order, oOrderDetails: checkDetails(order.oOrderDetails, unitSettings()) });

/** The remark of an order that the server has already may be among its memos. Answers nothing when that can't be told. */
async function withoutSaid(order: Order): Promise<Order | undefined> {
  const { cOrderNo, cRemark, oOrderMemos } = order;
  if (!cOrderNo || !cRemark || oOrderMemos?.length) return order;
  const isSaid = await hasMemo(cOrderNo, cRemark);
  return isSaid === undefined ? undefined : { ...order, cRemark: isSaid ? '' : cRemark };
}

/** The order as it is written now, as a change of the one that the server has. */
const inPlaceOf = (taken: Order, written: Order): Order => ({
  ...withIdOf(taken, written),
  cOrderNo: taken.cOrderNo,
  oAttachments: filesWithIdsOf(taken, written),
  oOrderDetails: linesWithIdsOf(taken.oOrderDetails, written.oOrderDetails),
});

/** When to look for an order whose answer was lost: the server may still be at work on it. */
const PAUSES = [1000, 3000];

/** A new order that the server may have taken. */
interface Doubt {
  /** The order as it was sent, in JSON. */
  readonly sent: string;
  /** The server has said since that it doesn't have it. */
  readonly isMissing: boolean;
  /** Another version has gone out since, and may have taken its place. */
  readonly isReplaced?: boolean;
}

/** The way of an order to the server. One that has been taken is never sent again. */
export class Submission {
  /** Absent until a new order is sent, and again once the server has refused it. */
  private doubt?: Doubt;
  /** Its number, once it has been found: by then its goods may have been changed. */
  private number?: string;
  /** The orders that were there before it; nothing when that isn't known. */
  private earlier?: string[];

  constructor(
    private readonly stored: StoredDocument<Order>,
    /** What must still be filled in, if anything. */
    private readonly missing: () => string | undefined,
    /** Called when the user wants to leave an order that was refused. */
    private readonly leave: () => void,
  ) {}

  /** Whether the server may have taken the order without the user knowing. Sending it again tells. */
  get isInDoubt(): boolean {
    return !!this.doubt;
  }

  /** Whether the user may have the order already when he orders the same once more. */
  get mayBeTaken(): boolean {
    return !!this.doubt && !this.doubt.isMissing;
  }

  /** Answers with the order as the server has taken it, or with nothing: the user has been told why. */
  async send(order: Order, sending: Sending): Promise<Order | undefined> {
    if (this.doubt) {
      const { sent, isReplaced } = this.doubt;
      const taken = await busy(this.findTaken(JSON.parse(sent)), t('正在确认订单是否已提交'));
      if (taken === undefined) {
        await tellUnsure();
        return undefined;
      }
      const isDone = sending === 'save' || taken?.cStatusCode !== 'SAVEORDER';
      const isOther = isReplaced || sent !== JSON.stringify(complete(order));
      if (taken && isDone && !isOther) return taken;
      // There is more to do: from now on it is a change of the one that the server has.
      if (taken) return this.sendChecked(inPlaceOf(taken, order), sending, isOther);
    }
    return this.sendChecked(order, sending);
  }

  /** `isOther`: it isn't the version that was sent first. */
  private async sendChecked(order: Order, sending: Sending, isOther = false): Promise<Order | undefined> {
    if (order.oOrderDetails.length === 0) {
      toast(t('请添加要结算的商品'), 'tips');
      return undefined;
    }
    if (!order.cOrderNo && !this.doubt) void this.noteEarlier(order);
    if (!(await mayBeSent(order, sending)) || !this.isComplete(order)) return undefined;
    const unsaid = await withoutSaid(order);
    return unsaid && this.post(complete(unsaid), sending, isOther);
  }

  private async noteEarlier(order: Order) {
    const numbers = await fetchNumbers(order);
    // Later the new one may be among them.
    if (!this.doubt) this.earlier = numbers;
  }

  private isComplete({ cRemark }: Order): boolean {
    const problem = remarkProblem(cRemark);
    if (problem) {
      toast(problem === 'tooLong' ? t('字符长度不能大于255!') : t('备注包含非法字符,请重新输入!'), 'error');
      return false;
    }
    const missing = this.missing();
    if (missing) toast(missing, 'tips');
    return !missing;
  }

  private async post(
    neworder: Order,
    sending: Sending,
    isOther: boolean,
    isVerified = false,
  ): Promise<Order | undefined> {
    if (!(await this.stored.mayBecome(neworder))) return undefined;
    const url = actsForCompany()
      ? router.HTTP_ORDER_MODIFY
      : sending === 'save'
        ? router.HTTP_ORDER_SAVE
        : router.HTTP_ORDER_SUBMIT;
    const before = this.doubt;
    const now = neworder.cOrderNo
      ? before && { ...before, isReplaced: isOther }
      : { sent: JSON.stringify(neworder), isMissing: false };
    this.doubt = now;
    const { outcome, reply, refusal, isLost } = await rest.write<Order>({
      url: isVerified ? `${url}&isVerify=false` : url,
      params: { neworder },
      showPreloader: true,
      quiet: true,
    });
    if (reply) return reply.data;
    if (isLost) return this.lookAfter(neworder);
    const isRefused = outcome === 'refused';
    if (!refusal) {
      // Nothing is taken without a login. It stays in doubt, so that it opens again though its draft has ended, too.
      if (isRefused && !isLoggedIn()) this.doubt = before ?? (now && { ...now, isMissing: true });
      else if (isRefused && neworder.cOrderNo) this.doubt = before;
      // Whoever goes on with the order looks for it first.
      return undefined;
    }
    // That says nothing of one that was sent before.
    if (isRefused) this.doubt = before;
    // The server may have failed only after it had taken the order.
    const taken = !isRefused && !neworder.cOrderNo && (await busy(this.findTaken(neworder)));
    if (taken) return taken;
    if (refusal.code === 987) {
      const goesOn = await confirm(refusal.message ?? '');
      return goesOn ? this.post(neworder, sending, isOther, true) : undefined;
    }
    await this.tellRefusal(refusal.message ?? '');
    return undefined;
  }

  private async tellRefusal(message: string): Promise<void> {
    const leaves = await dialog({
      kind: 'error',
      title: t('提交失败～'),
      content: () => messageView(message),
      closable: true,
      buttons: [
        { text: t('返回'), value: true },
        { text: t('修改订单'), value: false, strong: true },
      ],
    });
    if (leaves) this.leave();
  }

  /** The answer was lost on its way, or the order was. */
  private async lookAfter(order: Order): Promise<Order | undefined> {
    const looking = async () => {
      let found: Order | null | undefined;
      for (const pause of PAUSES) {
        await new Promise((resolve) => setTimeout(resolve, pause));
        found = await this.findTaken(order);
        if (found) break;
      }
      return found;
    };
    // One that has a number shows no trace of being changed. It can be sent again, and is never doubled.
    const taken = order.cOrderNo ? undefined : await busy(looking(), t('正在确认订单是否已提交'));
    if (taken) return taken;
    if (taken === undefined) await tellUnsure();
    else await tellNetwork(t('订单没有提交成功，内容都还在，请重新提交。'));
    return undefined;
  }

  /** Looks for a new order among those that have come since. Null: it isn't there; nothing: the server doesn't answer. */
  private async findTaken(order: Order): Promise<Order | null | undefined> {
    const { earlier } = this;
    this.doubt &&= { ...this.doubt, isMissing: false };
    const numbers = await fetchNumbers(order);
    if (!numbers) return undefined;
    for (const cOrderNo of numbers.filter((number) => !earlier?.includes(number))) {
      const reply = await rest.getJSON<Order>({ url: router.HTTP_ORDER_GETORDERDETAIL, params: { cOrderNo } });
      if (!reply) return undefined;
      const found = unmasked(reply);
      if (!found?.oOrderDetails || !(cOrderNo === this.number || isMadeOf(order, found, !!earlier))) continue;
      this.number = cOrderNo;
      return found;
    }
    this.doubt &&= { ...this.doubt, isMissing: true };
    return null;
  }
}

const tellNetwork = (text: string) =>
  dialog({
    kind: 'error',
    title: t('网络中断'),
    text,
    buttons: [{ text: t('知道了'), value: true, strong: true }],
  });

const tellUnsure = () => tellNetwork(t('暂时无法确认订单是否已提交。网络恢复后请再次提交，不会重复下单。'));

/** What was ordered, without the gifts that the server finds anew. */
const goodsOf = ({ oOrderDetails }: Order): string =>
  oOrderDetails
    .filter(({ cOrderProductType }) => cOrderProductType !== 'GIFT')
    .map(({ iSKUId, iQuantity }) => `${iSKUId}×${Number(iQuantity)}`)
    .sort()
    .join();

/** Whether the server made this order of the one that was sent. Its lines keep their keys, where the server keeps any. */
function isMadeOf(sent: Order, found: Order, isLater: boolean): boolean {
  const keys = found.oOrderDetails.map(({ idKey }) => idKey).filter(Boolean);
  if (keys.length > 0) return sent.oOrderDetails.some(({ idKey }) => keys.includes(idKey));
  // The same goods may have been ordered before.
  return (isLater || (found.dOrderDate ?? '') >= (sent.dOrderDate ?? '')) && goodsOf(found) === goodsOf(sent);
}

/** The numbers of all orders since the day of a new one; nothing when the server doesn't say. */
async function fetchNumbers({ dOrderDate = '' }: Order): Promise<string[] | undefined> {
  const reply = await rest.getJSON({
    url: router.HTTP_ORDER_GETORDERS,
    params: { pageIndex: 1, pageSize: 999, startDate: startOf(dOrderDate.slice(0, 10)) },
    // The user hasn't asked for them.
    error: () => {},
  });
  return reply && toPage<OrderRow>(reply.data, 1, 999).rows.map(({ cOrderNo }) => cOrderNo);
}
