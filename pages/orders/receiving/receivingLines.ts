import type { Attachment } from '../../../records/attachment';
import { FloatCalc, type Numeric, sum } from '../../../records/decimal';
import { fromMain, numberIn, openedPair, type QuantityPair, type QuantityRules } from '../../../records/quantityPair';
import type {
  ActionStatus,
  ReceivingNote,
  ReceivingNoteLine,
  ReceivingNotePhoto,
} from '../../../records/receivingNote';
import { type Unit, USUAL_DECIMALS, unknownUnit } from '../../../records/unit';

const named = (unit: Unit | undefined, cName = ''): Unit => ({ ...unknownUnit, ...unit, cName });

/** A part of a box may arrive, also of goods that are only sold in whole ones. */
const divisible = (unit: Unit): Unit => ({ ...unit, unitPrecision: unit.unitPrecision || USUAL_DECIMALS });

/** In which units a line is received, and how much of it at most. */
export function rulesOf(line: ReceivingNoteLine, openAuxUnit: boolean): QuantityRules {
  const { sku, oSku, conversionRate } = line;
  const unit = sku?.product?.unit ?? oSku?.oProduct?.oUnit;
  const auxUnit = sku?.productAuxUnit?.unit ?? oSku?.oProductAuxUnit?.oUnit;
  const hasAux = openAuxUnit && !!conversionRate;
  const isByBox = hasAux && sku?.product?.isAuxUnitOrder === 'AUXUNIT';
  const main = named(unit, line.productUnitName);
  const aux = named(auxUnit, line.productAuxUnitName);
  return {
    unit: isByBox ? main : divisible(main),
    auxUnit: hasAux ? { iConversionRate: conversionRate, oUnit: isByBox ? divisible(aux) : aux } : undefined,
    entry: isByBox ? 'aux' : 'main',
    minimum: 0,
    limit: numberIn(line.maxReceiveQuantity),
  };
}

/** A line with both of its quantities, where the server has named only one. */
export function openLine(line: ReceivingNoteLine, openAuxUnit: boolean): ReceivingNoteLine {
  const { aux } = openedPair(rulesOf(line, openAuxUnit), line.receiveQuantity ?? 0, line.receiveAuxQuantity);
  return aux ? { ...line, receiveAuxQuantity: aux } : line;
}

export const quantityOf = ({ receiveQuantity, receiveAuxQuantity }: ReceivingNoteLine): QuantityPair => ({
  main: String(receiveQuantity ?? 0),
  aux: String(receiveAuxQuantity ?? 0),
});

/** A line of which this much has arrived, as far as it is typed. It counts in both units, though one may not be shown. */
export const received = (line: ReceivingNoteLine, { main, aux }: QuantityPair): ReceivingNoteLine => ({
  ...line,
  receiveQuantity: main,
  receiveAuxQuantity: aux ?? fromMain(rulesOf(line, true), main).aux,
});

export const receivedNothing = (line: ReceivingNoteLine, rules: QuantityRules): ReceivingNoteLine =>
  received(line, fromMain(rules, 0));

const total = (quantities: (Numeric | null | undefined)[]): number => sum(quantities.map(numberIn));

export const totalsOf = (lines: ReceivingNoteLine[]): { pieces: number; inAuxUnits: number } => ({
  pieces: total(lines.map(({ receiveQuantity }) => receiveQuantity)),
  inAuxUnits: total(lines.map(({ receiveAuxQuantity }) => receiveAuxQuantity)),
});

/** Something of it has arrived: somebody must say where it lies. */
export const needsStock = ({ receiveQuantity }: ReceivingNoteLine): boolean => numberIn(receiveQuantity) > 0;

export const lacksStock = (line: ReceivingNoteLine): boolean => needsStock(line) && !line.stockId;

/**
 * Whether a note has been taken into account in what is left of its delivery now. Answers nothing when more is gone than it
 * takes: somebody else has signed, too.
 */
export function isTaken({ receivingNoteDetails }: ReceivingNote, left: ReceivingNoteLine[]): boolean | undefined {
  const gone = receivingNoteDetails
    .filter(({ receiveQuantity }) => numberIn(receiveQuantity) > 0)
    .map(({ deliveryDetailId, maxReceiveQuantity, receiveQuantity }) => {
      const now = left.find((line) => line.deliveryDetailId === deliveryDetailId)?.maxReceiveQuantity ?? 0;
      return Number(FloatCalc.sub(FloatCalc.sub(maxReceiveQuantity, now), numberIn(receiveQuantity)));
    });
  if (gone.some((besides) => besides < 0)) return false;
  return gone.every((besides) => besides === 0) || undefined;
}

/** A note whose lines and photos have the ids under which the server keeps them now. */
export const withStoredIds = (note: ReceivingNote, stored: ReceivingNote): ReceivingNote => ({
  ...note,
  receivingNoteDetails: note.receivingNoteDetails.map((line) => {
    const isSame = ({ id, deliveryDetailId }: ReceivingNoteLine) =>
      line.id ? id === line.id : deliveryDetailId === line.deliveryDetailId;
    return { ...line, id: stored.receivingNoteDetails?.find(isSame)?.id };
  }),
  attachments: note.attachments.map((photo) => {
    const id = photo.id ?? stored.attachments?.find(({ fileName }) => fileName && fileName === photo.fileName)?.id;
    return id ? { ...photo, id, actionStatus: 'U' } : photo;
  }),
});

function actionOf({ id }: ReceivingNoteLine, quantity: number): ActionStatus {
  if (!id) return 'C';
  return quantity > 0 ? 'U' : 'D';
}

/** The note as it is saved. One that was saved before says what becomes of each line. */
export const toSave = (note: ReceivingNote): ReceivingNote => ({
  ...note,
  receivingNoteDetails: note.receivingNoteDetails.map((line) => {
    const receiveQuantity = numberIn(line.receiveQuantity);
    return {
      ...line,
      receiveQuantity,
      receiveAuxQuantity: line.receiveAuxQuantity == null ? undefined : numberIn(line.receiveAuxQuantity),
      ...(note.receiveNoteNo && { actionStatus: actionOf(line, receiveQuantity) }),
    };
  }),
});

/** An uploaded picture as a note carries it. */
export const toPhoto = (file: Attachment, { id: receivingNoteId }: ReceivingNote): ReceivingNotePhoto => ({
  folder: file.cFolder || file.folder,
  originalName: file.cOriginalName || file.originalName,
  extName: file.cExtName || file.extName,
  fileName: file.cFileName || file.fileName,
  fileSize: file.cFileSize || file.fileSize,
  url: file.cUrl || file.url,
  createDate: file.dCreated || file.createDate,
  actionStatus: 'C',
  receivingNoteId,
});

/** The pictures of a stored note. They may bear the names that uploaded files have. */
export const storedPhotos = (note: ReceivingNote): ReceivingNotePhoto[] =>
  (note.attachments ?? []).map((photo) => (photo.url ? photo : { id: photo.id, ...toPhoto(photo, note) }));
