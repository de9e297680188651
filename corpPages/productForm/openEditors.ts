import { ask } from '../../app/views';
import type { Attachment } from '../../records/attachment';
import type { AlbumPicture } from '../../records/newProduct';

/**
 * Answers with the description as it was submitted, be it empty; nothing when the user left it. `written` is told what
 * stands there meanwhile.
 */
export async function editDescription(markup: string, written: (markup: string) => void): Promise<string | undefined> {
  const query = { content: encodeURIComponent(markup), written };
  const result = await ask<{ content?: string }>('corpPages/addDescribe.html', query);
  return result?.content === undefined ? undefined : decodeURIComponent(result.content);
}

/** The list itself is changed. */
export const editAlbum = (files: AlbumPicture[]) => ask('corpPages/uploadPic.html', { files });

/** The list itself is changed. */
export const editFiles = (files: Attachment[]) => ask('corpPages/uploadEnclosure.html', { files });
