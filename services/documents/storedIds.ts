import type { Attachment } from '../../records/attachment';
import type { OrderDetail } from '../../records/order';

interface Stored {
  id?: number;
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
    return index < 0 ? one : { ...one, id: left.splice(index, 1)[0]!.id };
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
