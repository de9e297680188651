import { rest } from '../../app/rest';
import type { Page } from '../../app/Screen';
import { leave } from '../../app/views';
import { confirm, showError, texts, toast } from '../ui';

const t = texts('services', 'recordPost');

export interface Writing {
  url: string;
  params: object;
}

/** The way of a record that the supplier keeps to the server, and of the user back to the list. */
export class RecordPost {
  /** An answer got lost: what is refused now may have been done before. */
  private isInDoubt = false;

  /** `done` is said to the user afterwards. */
  async send({ url, params }: Writing, done: string, page: Page): Promise<void> {
    const reply = await rest.postData({
      url,
      params,
      showPreloader: true,
      error: (refusal) => (this.isInDoubt ? void this.offerList(refusal.message ?? '', page) : showError(refusal)),
      netError: () => {
        this.isInDoubt = true;
      },
    });
    if (!reply) return;
    toast(done, 'success');
    await leave(page);
  }

  private async offerList(refusal: string, page: Page) {
    const question = t('{0}。刚才那次提交可能已经成功，是否返回列表查看？', refusal);
    if (await confirm(question, { title: t('提示信息') })) await leave(page);
  }
}
