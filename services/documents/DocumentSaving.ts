import { fetchPage } from '../../app/query';
import { readUnmasked } from '../../app/readUnmasked';
import type { Params } from '../../app/request';
import { rest } from '../../app/rest';
import type { Page } from '../../app/Screen';
import { leave } from '../../app/views';
import type { RequestBody } from '../../records/shown';
import { busy, confirm, texts, toast } from '../ui';
import { OneTimePost } from './OneTimePost';

const t = texts('services', 'documentSaving');

/** A document that the server has already and that says the same as a new one. */
export interface Twin {
  number: string;
  createDate: string;
}

/** Looks for a twin on the first page of a list. Answers with null when there is none, with nothing when no list came. */
export async function twinIn<Row>(
  list: Parameters<typeof fetchPage>[0],
  isSame: (row: Row) => boolean,
  toTwin: (row: Row) => Twin,
): Promise<Twin | null | undefined> {
  const latest = await fetchPage<Row>(list);
  const twin = latest?.rows.find(isSame);
  return latest && (twin ? toTwin(twin) : null);
}

/** Whether the user wants one more document, though the first may have arrived. `isChanged`: he has gone on writing. */
export const wantsAnother = ({ number, createDate }: Twin, isChanged: boolean): Promise<boolean> =>
  confirm(
    isChanged
      ? t('刚才的单据可能已保存为{0}（{1}），其中没有您之后的修改。是否再新增一张？', number, createDate)
      : t('刚才的单据可能已保存为{0}（{1}），是否再新增一张？', number, createDate),
  );

export function tellSaved(): true {
  toast(t('保存成功'), 'success');
  return true;
}

/**
 * What has been written since the server took a new document is a change of that one, if it still can be changed. It is
 * read first: an earlier change may have arrived, too. Answers whether the user is done with it: he has been told how it
 * went.
 */
export async function changeTaken<Document>(
  number: string,
  reading: { url: string; params: Params },
  url: string,
  change: (stored: Document) => RequestBody,
): Promise<boolean> {
  let refusal = undefined as string | undefined;
  const error = ({ message = '' }: { message?: string }) => {
    refusal = message;
  };
  const stored = await busy(readUnmasked<Document>(reading.url, reading.params, error));
  if (stored === null) refusal = t('单据不存在或已删除');
  const reply = stored && (await rest.postData({ url, params: change(stored), showPreloader: true, error }));
  if (reply) return tellSaved();
  if (refusal === undefined) return false;
  const question = t('刚才的单据已保存为{0}，之后的修改没有保存：{1}。是否离开本页？', number, refusal);
  return confirm(question);
}

export interface Saving {
  url: string;
  params: RequestBody;
  /** Said to the user afterwards. */
  done: string;
  /** Looks for a twin of what is sent now. Absent when a stored document is changed. */
  findTwin?: () => ReturnType<typeof twinIn>;
}

/** The way of a written document to the server. A new one isn't made twice because an answer got lost. */
export class DocumentSaving {
  private readonly post = new OneTimePost();
  /** The new document as it was sent last. */
  private sent?: Saving;

  /** Leaves the page once the document is saved. */
  async send(saving: Saving, page: Page): Promise<void> {
    const { post, sent } = this;
    if (sent && post.mayBeDone && !(await this.isWanted(saving, sent, page))) return;
    if (saving.findTwin) this.sent = saving;
    if (!(await post.send(saving.url, saving.params))) return;
    toast(saving.done, 'success');
    await leave(page);
  }

  private async isWanted({ params }: Saving, first: Saving, page: Page): Promise<boolean> {
    const twin = await busy(first.findTwin!());
    if (!twin) return twin === null;
    const isWanted = await wantsAnother(twin, JSON.stringify(params) !== JSON.stringify(first.params));
    if (!isWanted) await leave(page);
    return isWanted;
  }
}
