import type { Attachment } from '../../records/attachment';

interface Stored {
  id?: number;
}

/** What is written, with the ids of what the server has of it already: it would take that for new otherwise. */
export function withIdsOf<Item extends Stored>(
  stored: Item[] | undefined,
  written: Item[],
  isSame: (stored: Item, written: Item) => boolean,
): Item[] {
  const left = [...(stored ?? [])];
  return written.map((one) => {
    const index = left.findIndex((other) => isSame(other, one));
    return index < 0 ? one : { ...one, id: left.splice(index, 1)[0]!.id };
  });
}

const nameOf = (file?: Attachment) => file?.cFileName || file?.fileName;

interface WithFiles {
  oAttachments?: Attachment[];
}

/** The same for the files of a document. Each is kept under a name of its own. */
export const filesWithIdsOf = ({ oAttachments: stored }: WithFiles, { oAttachments }: WithFiles) =>
  oAttachments && withIdsOf(stored, oAttachments, (one, other) => !!nameOf(one) && nameOf(one) === nameOf(other));
