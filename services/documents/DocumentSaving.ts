import { actionFor } from '../../app/reply';
import { rest } from '../../app/rest';
import type { Page } from '../../app/Screen';
import { leave } from '../../app/views';
import { busy, confirm, showError, texts, toast } from '../ui';

const t = texts('services', 'documentSaving');

export interface Saving {
  url: string;
  params: object;
  /** Said to the user afterwards. */
  done: string;
  /**
   * Looks for a new document that the server has already and that says the same. Answers with its number, with null
   * when there is none, with nothing when that can't be known. Absent when a stored document is changed.
   */
  findTwin?: () => Promise<string | null | undefined>;
}

/** The way of a written document to the server. A new one isn't made twice because an answer got lost. */
export class DocumentSaving {
  /** The server may have it already. */
  private isInDoubt = false;

  /** Leaves the page once the document is saved. */
  async send({ url, params, done, findTwin }: Saving, page: Page): Promise<void> {
    if (findTwin && this.isInDoubt && !(await this.isWanted(findTwin, page))) return;
    const doubt = () => {
      this.isInDoubt = true;
    };
    const reply = await rest.postData({
      url,
      params,
      showPreloader: true,
      error: (refusal) => {
        if (actionFor(refusal.code) !== 'refused') doubt();
        showError(refusal);
      },
      netError: doubt,
    });
    if (reply?.code !== 200) return;
    toast(done, 'success');
    await leave(page);
  }

  private async isWanted(findTwin: NonNullable<Saving['findTwin']>, page: Page): Promise<boolean> {
    const number = await busy(findTwin());
    if (!number) return number === null;
    const question = t('刚才的单据已保存为{0}，是否再新增一张？', number);
    const isWanted = await confirm(question, { title: t('提示信息') });
    if (!isWanted) await leave(page);
    return isWanted;
  }
}
