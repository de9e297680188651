import { type Attachment, completeAttachment } from './attachment';

/** A picture that belongs to a company, such as its business licence. */
export interface CompanyPicture {
  /** Present once it has been saved. */
  id?: number;
  url?: string;
  fullUrl?: string;
  extName?: string;
  fileName?: string;
  fileSize?: number;
  folder?: string;
  hash?: string;
  key?: string;
  originalName?: string;
  created?: string;
  /** "C": it is new; "U": it stays; "D": the server shall delete it. */
  actionStatus?: 'C' | 'U' | 'D';
  /** What it shows, where a form tells the kinds apart. */
  commentName?: string;
}

/** A picture that has just been uploaded. */
export function newPicture(upload: Attachment): CompanyPicture {
  const file = completeAttachment({ ...upload });
  return {
    url: file.url,
    fullUrl: file.url,
    extName: file.extName,
    fileName: file.fileName,
    fileSize: file.fileSize,
    folder: file.cFolder || file.folder,
    hash: file.cHash || file.hash,
    key: file.cKey || file.key,
    originalName: file.originalName,
    created: file.dCreated || file.created,
    actionStatus: 'C',
  };
}

export const isKept = ({ actionStatus }: CompanyPicture): boolean => actionStatus !== 'D';

/** A picture that has never been saved is gone at once; the server deletes the others. */
export const withoutPicture = (pictures: CompanyPicture[], removed: CompanyPicture): CompanyPicture[] =>
  pictures.flatMap((picture) => {
    if (picture !== removed) return [picture];
    return picture.id ? [{ ...picture, actionStatus: 'D' as const }] : [];
  });
