/*
 * Handles the notes by which goods of a delivery are signed for: they are written from the
 * delivery's lines, can be changed or deleted while open, and are then audited. Notes are kept in
 * world.receivingNotes and point to their delivery by its number. What a line may still take is
 * the sent quantity less that of the other notes, open ones included, so two open notes cannot
 * claim the same goods. When the audited notes cover everything sent, the audit moves the delivery
 * on to DELIVERED.
 */
import { router } from '../../app/router';
import { sum } from '../../records/decimal';
import type { Delivery, DeliveryDetail } from '../../records/delivery';
import type { ReceivingNote, ReceivingNoteLine } from '../../records/receivingNote';
import { checkRight } from '../asker';
import { type ListRequest, select } from '../conditions';
import { now } from '../dates';
import { type Call, del, type Endpoint, get, post, refuse } from '../endpoints';
import { auxUnitOf } from '../goods/articles';
import { nextId } from '../ids';
import { TOURIST } from '../people/accounts';
import { findDocument } from '../people/customers';
import type { World } from '../world';
import { findDelivery } from './deliveries';
import { advance } from './deliveryActions';
import { isReceived, receivable } from './receivedQuantities';

/** A note as it is kept. */
export interface StoredNote extends ReceivingNote {
  id: number;
  receiveNoteNo: string;
  /**
   * Set to CONFIRMED by audit alone, and nothing here sets it back.
   */
  statusCode: 'NOTCONFIRM' | 'CONFIRMED';
  /**
   * The delivery has to stay in the world as long as the note does, since deliveryOf counts on
   * finding it.
   */
  deliveryNo: string;
  iAgentId: number;
  orgId?: number;
  /** Signed by somebody without an account: the customer audits it himself. */
  byVisitor: boolean;
}

export const seed = (): StoredNote[] => [];

/**
 * The part of a call that the helpers need, so that they accept calls with any kind of body.
 */
type Asked = Pick<Call, 'world' | 'asker'>;

const isVisitor = ({ asker }: Asked): boolean => asker.account.user.userType === TOURIST;

/** The customer signs for his goods, or a manager on his behalf who has the right to. */
const checkSigner = ({ asker }: Asked): void =>
  checkRight(asker, 'buyer', asker.onBehalf ? 'saveReceivingNote' : undefined);

/** The delivery that is signed for. Where the tenant allows it, somebody without an account may know its number. */
function deliveryToSign(call: Asked, deliveryNo: unknown): Delivery {
  // The right comes first, so somebody without it is refused in the same way whether or not the
  // delivery exists.
  checkSigner(call);
  const { world, asker } = call;
  if (isVisitor(call) && !world.tenant.options.EXTERNALSCANRECEIVE) throw refuse('该企业未启用社会人签收！');
  // A visitor's delivery is looked up by its number alone, which makes the check of the company
  // below necessary.
  const delivery = isVisitor(call)
    ? world.deliveries.find(({ cDeliveryNo }) => cDeliveryNo === deliveryNo)
    : findDelivery(call, deliveryNo);
  const customer = world.company.customers.find(({ agentId }) => agentId === delivery?.iAgentId);
  // A delivery that does not exist and one of another company get the same answer, so the reply
  // does not tell them apart.
  if (!delivery || customer?.corpId !== asker.account.user.corpId) throw refuse('单据不存在');
  if (delivery.cStatusCode === 'NOTDELIVER') throw refuse('发货单未发货，不能签收');
  return delivery;
}

const findNote = (call: Asked, noteNo: unknown): StoredNote =>
  findDocument(call, call.world.receivingNotes, ({ receiveNoteNo }) => receiveNoteNo === noteNo);

/**
 * Every change to a note or its photos and every deletion goes through here. An audited note has
 * to stay as it is, because its quantities have counted towards the delivery's arrival.
 */
function openNote(call: Asked, noteNo: unknown): StoredNote {
  checkSigner(call);
  const note = findNote(call, noteNo);
  if (note.statusCode !== 'NOTCONFIRM') throw refuse('签收单已审核，不能再修改');
  return note;
}

const deliveryOf = ({ deliveries }: World, { deliveryNo }: StoredNote): Delivery =>
  deliveries.find(({ cDeliveryNo }) => cDeliveryNo === deliveryNo)!;

/** A line of a delivery as notes have it, with all that is left of it. */
function toLine(world: World, delivery: Delivery, line: DeliveryDetail, note?: StoredNote): ReceivingNoteLine {
  const { oProduct, oProductAuxUnit } = line.oSKU;
  // A note that is being edited does not count against itself. If 120 were sent and this note
  // holds 100, it may take up to 120, while a new note could take only 20.
  const left = receivable(world, delivery, line, note);
  const conversionRate = auxUnitOf(line.oSKU)?.iConversionRate;
  return {
    deliveryDetailId: line.id,
    productName: line.cProductName,
    productCode: line.cProductCode,
    productImgUrl: line.cProductImgUrl,
    specDescription: line.cSpecDescription,
    productUnitName: line.cProductUnitName,
    productAuxUnitName: line.cProductAuxUnitName ?? oProductAuxUnit?.oUnit.cName,
    conversionRate,
    sendQuantity: line.iSendQuantity,
    maxReceiveQuantity: left,
    receiveQuantity: left,
    sku: {
      product: { unit: oProduct.oUnit, isAuxUnitOrder: oProduct.isAuxUnitOrder },
      productAuxUnit: oProductAuxUnit && { unit: oProductAuxUnit.oUnit },
    },
  };
}

const merchantOf = ({ merchants }: World, { iAgentId }: Delivery) =>
  merchants.find(({ agentId }) => agentId === iAgentId);

/** Takes over what somebody has written into a note, if all of it can have arrived. */
function linesOf(world: World, delivery: Delivery, written: ReceivingNote, note?: StoredNote): ReceivingNoteLine[] {
  // A warehouse is asked for only if the option is on and the customer has a merchant.
  const choosesStock = world.tenant.options.OPENSTOCK && merchantOf(world, delivery);
  const before = note?.receivingNoteDetails ?? [];
  // New lines are numbered on from the highest id in the note; lines without an id count as 0.
  let id = Math.max(0, ...before.map((line) => line.id ?? 0));
  // Goes through the delivery's lines and not the written ones, so the result has one line for
  // each of them. Written lines that belong to another delivery are ignored, and of duplicates the
  // first counts.
  const lines = delivery.oDeliveryDetails.map((detail) => {
    const line = toLine(world, delivery, detail, note);
    const own = written.receivingNoteDetails.find(({ deliveryDetailId }) => deliveryDetailId === detail.id);
    // A line that was not sent, or is marked 'D' for removal, takes nothing.
    const quantity = own && own.actionStatus !== 'D' ? Number(own.receiveQuantity) : 0;
    // Written as a negation so that NaN is refused too, as both comparisons are false for it. With
    // 20 left, 21 and -1 are refused as well.
    if (!(quantity >= 0 && quantity <= Number(line.maxReceiveQuantity))) {
      throw refuse(`${line.productName}最多还可签收${line.maxReceiveQuantity}${line.productUnitName}`);
    }
    // Such a line stays in the note without an id. It therefore does not count as kept the next
    // time, and can still be added with 'C'.
    if (!own || quantity === 0) return { ...line, receiveQuantity: 0, receiveAuxQuantity: 0 };
    const kept = before.find(({ deliveryDetailId }) => deliveryDetailId === detail.id)?.id;
    if (kept && own.actionStatus === 'C') throw refuse('签收单已有该商品');
    if (choosesStock && !own.stockId) throw refuse('请补充收货商品仓库信息');
    // Counts up for kept lines too, which may leave gaps but never repeats an id: after 1 and 2
    // are kept, a new line gets 5.
    id += 1;
    return {
      ...line,
      id: kept ?? id,
      receiveQuantity: quantity,
      receiveAuxQuantity: own.receiveAuxQuantity,
      stockId: own.stockId,
      stockName: own.stockName,
    };
  });
  // A note on which nothing arrives is refused.
  if (!sum(lines.map(({ receiveQuantity }) => receiveQuantity))) throw refuse('请输入收货商品数量');
  return lines;
}

function photosOf({ receivingNotes }: World, { attachments }: ReceivingNote): ReceivingNote['attachments'] {
  // Ids run across the photos of all notes, because deleting a photo finds its note by the photo's
  // id alone.
  const next = nextId(receivingNotes.flatMap((note) => note.attachments));
  return attachments.map(({ actionStatus, ...photo }, index) => ({ ...photo, id: photo.id ?? next + index }));
}

/** A note as it stands now, with what may be done about it. */
function toNote(world: World, note: StoredNote): StoredNote {
  // The quantity still receivable is worked out again at each reading, since other notes may have
  // been added, changed or deleted after this one was saved.
  const delivery = deliveryOf(world, note);
  const isOpen = note.statusCode === 'NOTCONFIRM';
  return {
    ...note,
    isShowAgentReceiveConfirmBtn: isOpen && note.byVisitor,
    isShowCorpReceiveConfirmBtn: isOpen && !note.byVisitor,
    receivingNoteDetails: note.receivingNoteDetails.map((line) => {
      const detail = delivery.oDeliveryDetails.find(({ id }) => id === line.deliveryDetailId)!;
      return { ...line, maxReceiveQuantity: receivable(world, delivery, detail, note) };
    }),
  };
}

function audit(call: Asked, noteNo: string): void {
  const { world, asker } = call;
  // Does not use openNote, because auditing needs another right than signing: the customer audits
  // a visitor's note, a manager the customer's own.
  const note = findNote(call, noteNo);
  checkRight(asker, note.byVisitor ? 'buyer' : 'manager');
  if (note.statusCode !== 'NOTCONFIRM') throw refuse(`签收单${note.statusName}，不能再审核`);
  // Has to come before isReceived, which counts only notes that are no longer NOTCONFIRM.
  // Otherwise the last note would not complete the delivery.
  Object.assign(note, { statusCode: 'CONFIRMED', statusName: '已审核' });
  const delivery = deliveryOf(world, note);
  if (isReceived(world, delivery)) advance(call, delivery, 'DELIVERED');
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_SIGNIN_GETNEWRECEIVE, (call): ReceivingNote => {
    // Lines with nothing left to receive are dropped from the new note.
    const delivery = deliveryToSign(call, call.query.deliveryNo);
    return {
      bizName: delivery.bizName,
      agentBizId: merchantOf(call.world, delivery)?.id,
      attachments: [],
      receivingNoteDetails: delivery.oDeliveryDetails
        .map((line) => toLine(call.world, delivery, line))
        .filter(({ maxReceiveQuantity }) => Number(maxReceiveQuantity) > 0),
    };
  }),

  get(router.HTTP_SIGNIN_DETAIL, (call, noteNo) => toNote(call.world, findNote(call, noteNo))),

  post(router.HTTP_SIGNIN_SAVE, (call: Call<{ receivingNote: ReceivingNote }>) => {
    const { world, body } = call;
    const { receivingNote: written } = body;
    // The body carries no delivery number, so the first line decides which delivery is signed for.
    const [named] = written.receivingNoteDetails;
    const sent = world.deliveries.find(({ oDeliveryDetails }) =>
      oDeliveryDetails.some(({ id }) => id === named?.deliveryDetailId),
    );
    const delivery = deliveryToSign(call, sent?.cDeliveryNo);
    const id = nextId(world.receivingNotes);
    // The whole note is built before it is pushed, so a refusal from linesOf stores nothing. Id 1
    // for customer 2001 gives QSD-2001-0001.
    world.receivingNotes.push({
      id,
      receiveNoteNo: `QSD-${delivery.iAgentId}-${String(id).padStart(4, '0')}`,
      statusCode: 'NOTCONFIRM',
      statusName: '待审核',
      createDate: now(),
      deliveryNo: delivery.cDeliveryNo,
      iAgentId: delivery.iAgentId,
      orgId: delivery.salesOrgId,
      bizName: delivery.bizName,
      agentBizId: merchantOf(world, delivery)?.id,
      byVisitor: isVisitor(call),
      wid: written.wid,
      openId: written.openId,
      attachments: photosOf(world, written),
      receivingNoteDetails: linesOf(world, delivery, written),
    });
  }),

  post(router.HTTP_SIGNIN_UPDATE, (call: Call<{ receivingNote: ReceivingNote }>) => {
    const { world, body } = call;
    const note = openNote(call, body.receivingNote.receiveNoteNo);
    // Checked before anything is assigned, so a refusal leaves the note unchanged.
    const lines = linesOf(world, deliveryOf(world, note), body.receivingNote, note);
    Object.assign(note, { receivingNoteDetails: lines, attachments: photosOf(world, body.receivingNote) });
  }),

  post<ListRequest>(router.HTTP_SIGNIN_LISTSCHEMA, (call) => {
    const { world, body } = call;
    // The delivery's number comes as a condition of the list; findDelivery looks it up for the
    // asker before any note is read.
    const deliveryNo = body.conditions?.find(({ name }) => name === 'deliveryNo')?.v1;
    const delivery = findDelivery(call, deliveryNo);
    // Notes are appended when saved, so reversing shows the latest first. filter has made a new
    // array, so the stored order is not touched.
    const notes = world.receivingNotes.filter((note) => note.deliveryNo === delivery.cDeliveryNo).reverse();
    return select(
      notes.map((note) => toNote(world, note)),
      body,
    );
  }),

  post(router.HTTP_SIGNIN_CHECK, (call: Call<{ receivingNoteNos: string[] }>) => {
    // Taken one by one: a refusal ends the loop, and the numbers after it are not reached.
    for (const noteNo of call.body.receivingNoteNos) audit(call, noteNo);
  }),

  del(router.HTTP_SIGNIN_DEL, (call, noteNo) => {
    const { receivingNotes } = call.world;
    receivingNotes.splice(receivingNotes.indexOf(openNote(call, noteNo)), 1);
  }),

  del(router.HTTP_SIGNIN_DELATTACHMENT, (call, id) => {
    // Only the photo's id is known, so the note is searched by it and then passes the same checks
    // as any other change.
    const owner = call.world.receivingNotes.find(({ attachments }) => attachments.some((one) => one.id === Number(id)));
    const { attachments } = openNote(call, owner?.receiveNoteNo);
    attachments.splice(
      attachments.findIndex((one) => one.id === Number(id)),
      1,
    );
  }),
];
