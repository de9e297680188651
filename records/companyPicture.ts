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

export const withoutPicture = (pictures: CompanyPicture[], removed: CompanyPicture): CompanyPicture[] =>
  pictures.map((picture) => (picture === removed ? { ...picture, actionStatus: 'D' } : picture));

/**
 * The pictures as they are saved. Of the new ones the server may have some, although no answer has said so: they go by
 * their ids, each by one of its own. What it never had isn't deleted there.
 */
export function picturesToSave(pictures: CompanyPicture[], stored: CompanyPicture[] = []): CompanyPicture[] {
  const taken = new Set(pictures.map(({ id }) => id));
  return pictures
    .map((picture) => {
      const isSame = ({ id, url }: CompanyPicture) => url && url === picture.url && !taken.has(id);
      const saved = picture.id ? undefined : stored.find(isSame);
      if (!saved) return picture;
      taken.add(saved.id);
      return { ...saved, ...(!isKept(picture) && { actionStatus: 'D' as const }) };
    })
    .filter((picture) => picture.id || isKept(picture));
}
