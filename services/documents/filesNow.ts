import type { Attachment } from '../../records/attachment';

const nameOf = (file: Attachment) => file.cFileName ?? file.fileName;

/**
 * The files of a stored document with which a user goes on after another login: those that the server has by now, and his
 * own that wait to be saved.
 */
export function filesNow<File extends Attachment>(stored: File[] = [], written: File[] = []): File[] {
  const saved = stored.filter(({ id }) => id);
  const names = saved.map(nameOf);
  return [...saved, ...written.filter((file) => !file.id && !names.includes(nameOf(file)))];
}
