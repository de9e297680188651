import { rest } from '../../app/rest';
import type { Page, PageQuery } from '../../app/Screen';
import { currentPage, leave } from '../../app/views';
import type { RequestBody } from '../../records/shown';
import { confirm, dialog, showError, texts, toast } from '../ui';
import { UnsavedChanges } from './UnsavedChanges';

const t = texts('services', 'recordPost');

export interface Writing {
  url: string;
  params: RequestBody;
  /** Sent twice, it would be there twice. */
  isNew?: boolean;
}

/**
 * What is entered of a record that somebody keeps, and its way to the server. When an answer gets lost, the user looks
 * whether it has arrived: until then it isn't made a second time unasked, and what he has entered waits for him.
 */
export class RecordPost<Fields extends object> extends UnsavedChanges<Fields> {
  /** Of this form. In doubt, what is sent now may have been done before. */
  private sent = { isInDoubt: false };

  override open(record?: unknown): Partial<Fields> | undefined {
    const left = super.open(record);
    if (!left) this.sent = { isInDoubt: false };
    return left;
  }

  /** Goes back to the list once it is done, and says so. */
  async send(writing: Writing, done: string, page: Page, result?: PageQuery): Promise<void> {
    if (!(await this.post(writing, page))) return;
    toast(done, 'success');
    await leave(page, result);
  }

  /** Answers nothing when it isn't known to be done: the user has been told why. */
  async post<Data>({ url, params, isNew }: Writing, page: Page) {
    const { sent } = this;
    const { isInDoubt } = sent;
    if (isInDoubt && isNew && !(await this.isWantedAgain(page))) return undefined;
    sent.isInDoubt = true;
    this.isKept = !!isNew;
    const { outcome, reply, refusal } = await rest.write<Data>({ url, params, showPreloader: true });
    if (refusal && isInDoubt) void this.offerList(refusal.message ?? '', page);
    else if (refusal) showError(refusal);
    // Who has left meanwhile may have it before him again.
    if (reply) sent.isInDoubt = page !== currentPage();
    else if (outcome === 'refused') sent.isInDoubt = isInDoubt;
    if (sent === this.sent) this.isKept = !reply && sent.isInDoubt && !!isNew;
    return reply;
  }

  private async isWantedAgain(page: Page): Promise<boolean> {
    const isWanted = await dialog({
      kind: 'warning',
      title: t('提示信息'),
      text: t('刚才那次提交可能已经成功，是否再次提交？'),
      buttons: [
        { text: t('返回列表查看'), value: false },
        { text: t('再次提交'), value: true, strong: true },
      ],
    });
    if (isWanted === false) await this.look(page);
    return !!isWanted;
  }

  private async offerList(refusal: string, page: Page) {
    const question = t('{0}。刚才那次操作可能已经成功，是否返回列表查看？', refusal);
    if (await confirm(question)) await this.look(page);
  }

  private look(page: Page) {
    this.isKept = true;
    return leave(page);
  }
}
