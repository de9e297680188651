import { ask } from '../../app/views';
import type { Attachment } from '../../records/attachment';
import type { AlbumPicture } from '../../records/newProduct';

/** Answers with the description as it was submitted; nothing when the user left it or wrote none. */
export async function editDescription(markup: string): Promise<string | undefined> {
  const result = await ask<{ content?: string }>('corpPages/addDescribe.html', { content: encodeURIComponent(markup) });
  return result?.content ? decodeURIComponent(result.content) : undefined;
}

/** The list itself is changed. */
export const editAlbum = (files: AlbumPicture[]) => ask('corpPages/uploadPic.html', { files });

/** The list itself is changed. */
export const editFiles = (files: Attachment[]) => ask('corpPages/uploadEnclosure.html', { files });
