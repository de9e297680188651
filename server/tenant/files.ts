/*
 * Takes uploads, serves them and keeps track of which belong to saved documents. `storeFile` puts
 * a file into `uploads` and returns its description, still without an id. When a document is saved
 * with it, `keepFiles` gives it an id and an entry in `attachments`; `keptFiles` later drops those
 * whose entry was deleted. Uploads and attachments are separate stores, and deleting an attachment
 * leaves the upload in place.
 */
import { randomUUID } from 'node:crypto';
import { extname } from 'node:path';
import { router } from '../../app/router';
import type { Attachment } from '../../records/attachment';
import type { AlbumPicture } from '../../records/newProduct';
import { type Call, del, type Endpoint, open, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import type { World } from '../world';

/** An attachment that was saved with a document. */
interface SavedAttachment extends Attachment {
  id: number;
  document: 'order' | 'delivery' | 'saleReturn' | 'expense';
}

export const seed = () => ({
  /** What was uploaded, by the name under which it is stored. */
  uploads: new Map<string, File>(),
  attachments: [] as SavedAttachment[],
});

interface UploadForm {
  file?: File | string;
  folderName?: string;
}

export function storeFile({ world, body }: Call<UploadForm>): Attachment {
  const { file, folderName } = body;
  // A form field may arrive as plain text, which is refused just like a missing file or folder
  // name.
  if (!(file instanceof File) || !folderName) throw refuse('请选择要上传的文件');
  const cExtName = extname(file.name);
  // The random name keeps two uploads of the same name apart. "Photo.JPG" is stored with the
  // ending ".jpg", while `cExtName` and `cOriginalName` keep their capitals.
  const cFileName = randomUUID() + cExtName.toLowerCase();
  world.files.uploads.set(cFileName, file);
  return {
    cFileName,
    cOriginalName: file.name,
    cFolder: folderName,
    cUrl: `/files/${cFileName}`,
    cFileSize: Math.ceil(file.size / 1024),
    cExtName,
  };
}

/** Gives the files that came with a document a place among those that can be deleted one by one. */
export const keepFiles = (
  { files }: World,
  document: SavedAttachment['document'],
  attachments: Attachment[] = [],
): Attachment[] =>
  attachments.map((file) => {
    // An id means that the file was kept before, so saving a document again makes no second entry.
    if (file.id) return file;
    const kept = { ...file, id: nextId(files.attachments) };
    // Has to happen before the next file's turn, since `nextId` is given this very list.
    files.attachments.push({ ...kept, document });
    return kept;
  });

/** Those of a document's files that nobody has deleted since. */
export const keptFiles = ({ files }: World, attachments: Attachment[] = []): Attachment[] =>
  attachments.filter(({ id }) => files.attachments.some((file) => file.id === id));

function deleteAttachment({ world }: Call<unknown>, document: SavedAttachment['document'], id: unknown): void {
  const { attachments } = world.files;
  // The kind of document must match as well as the id, so an order's attachment cannot be deleted
  // as an expense's. The id may come as text and is compared as a number.
  const index = attachments.findIndex((one) => one.document === document && one.id === Number(id));
  if (index < 0) throw refuse('附件不存在');
  attachments.splice(index, 1);
}

export const endpoints: Endpoint[] = [
  ...['mf/uploadImage', 'mf/uploadAttachments', 'mf/mobileFileUpload'].map((path) => post(path, storeFile)),
  post('mf/uploadAlbum', (call: Call<UploadForm>): AlbumPicture => {
    // The picture's address and name are repeated under the field names that albums use.
    const file = storeFile(call);
    return { ...file, imgUrl: file.cUrl!, cImgName: file.cOriginalName };
  }),

  open.get('files/{0}', ({ world }, name) => {
    // An unknown name gives an empty answer with status 404.
    const file = world.files.uploads.get(name);
    return new Response(file, { status: file ? 200 : 404, headers: { 'content-type': file?.type ?? 'text/plain' } });
  }),

  post<{ id: number }>(router.HTTP_ORDER_DELORDERATTACHMENT, (call) => deleteAttachment(call, 'order', call.body.id)),
  post<{ id: number }>(router.HTTP_ORDER_DELVOUCHERATTACHMENT, (call) =>
    deleteAttachment(call, 'delivery', call.body.id),
  ),
  post<{ id: number }>(router.HTTP_SALERETURN_DELSALERETURNATTACHMENT, (call) =>
    deleteAttachment(call, 'saleReturn', call.body.id),
  ),
  del(router.HTTP_EXPENSEORDER_DELORDERATTACHMENT, (call, id) => deleteAttachment(call, 'expense', id)),
];
