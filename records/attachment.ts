/** A file that belongs to a document. Its records come with either spelling of their fields, or with both. */
export interface Attachment {
  /** Present once it has been saved with its document. */
  id?: number;
  cOriginalName?: string;
  originalName?: string;
  /** In KB. */
  cFileSize?: number;
  fileSize?: number;
  cUrl?: string;
  url?: string;
  fullUrl?: string;
  cFileName?: string;
  fileName?: string;
  /** With its leading point. */
  cExtName?: string;
  extName?: string;
  cFolder?: string;
  folder?: string;
  cHash?: string;
  hash?: string;
  cKey?: string;
  key?: string;
  dCreated?: string;
  created?: string;
  createDate?: string;
  /** Its kind, where a product keeps it. */
  type?: string;
}

/** What can be uploaded. */
export const fileKinds = [
  ...['pdf', 'docx', 'doc', 'zip', 'rar', 'xls', 'xlsx', 'txt'],
  ...['jpg', 'png', 'bmp', 'jpeg', 'gif'],
];

/** Gives an attachment both spellings of every field. */
export function completeAttachment(file: Attachment): Attachment {
  file.cOriginalName = file.originalName = file.cOriginalName || file.originalName;
  file.cFileSize = file.fileSize = file.fileSize || file.cFileSize;
  file.cUrl = file.url = file.url || file.cUrl || file.fullUrl;
  file.cFileName = file.fileName = file.fileName || file.cFileName;
  file.cExtName = file.extName = file.cExtName || file.extName;
  return file;
}

/** The kind of a file by its name, in lower case; "" for a name without a point. */
export const extensionOf = ({ cOriginalName = '' }: Attachment): string =>
  /\.([^.]+)$/.exec(cOriginalName)?.[1]?.toLowerCase() ?? '';
