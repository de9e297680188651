import type { Attachment } from '../../records/attachment';
import type { OrderDetail } from '../../records/order';

/** Where documents and their lines hold the tenant's own fields. */
const DEFINES = [
  ...(['oOrderDefine', 'oDeliveryDefine', 'saleReturnDefine'] as const),
  ...(['oOrderDetailDefine', 'oDeliveryDetailDefine', 'saleReturnDetailDefine'] as const),
];

interface Stored extends Partial<Record<(typeof DEFINES)[number], Record<string, unknown> | null>> {
  id?: number;
}

/** What is written, in the place of the one that the server has. So are the tenant's own fields, a record of their own. */
export function withIdOf<Item extends Stored>(stored: Item, written: Item): Item {
  const one = { ...written, id: stored.id };
  for (const name of DEFINES) {
    const id = stored[name]?.id;
    if (id && one[name]) one[name] = { ...one[name], id };
  }
  return one;
}

/** What is written, with the ids of what the server has of it already: it would take that for new otherwise. */
export function withIdsOf<Item extends Stored>(
  stored: Item[] | undefined,
  written: Item[],
  isSame: (stored: Item, written: Item) => boolean,
): Item[] {
  const left = (stored ?? []).filter(Boolean);
  return written.map((one) => {
    const index = left.findIndex((other) => isSame(other, one));
    return index < 0 ? one : withIdOf(left.splice(index, 1)[0]!, one);
  });
}

/** The same for the lines of an order or a delivery. Where the server keeps no keys, they are known by their goods. */
export const linesWithIdsOf = <Line extends Pick<OrderDetail, 'id' | 'idKey' | 'iSKUId' | 'cOrderProductType'>>(
  stored: Line[],
  written: Line[],
): Line[] =>
  withIdsOf(stored, written, ({ idKey, iSKUId, cOrderProductType }, line) =>
    idKey ? idKey === line.idKey : iSKUId === line.iSKUId && cOrderProductType === line.cOrderProductType,
  );

const nameOf = ({ cFileName, fileName }: Attachment) => cFileName || fileName;

interface WithFiles {
  oAttachments?: Attachment[];
}

/** The same for the files of a document. Each is kept under a name of its own. */
export const filesWithIdsOf = ({ oAttachments: stored }: WithFiles, { oAttachments }: WithFiles) =>
  oAttachments && withIdsOf(stored, oAttachments, (one, other) => !!nameOf(one) && nameOf(one) === nameOf(other));
