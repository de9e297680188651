import type { Page } from '../../app/Screen';
import { DocumentSaving, type Saving } from '../../services/documents/DocumentSaving';
import { DocumentScreen } from '../../services/documents/DocumentScreen';
import { UnsavedDocument } from '../../services/documents/UnsavedDocument';
import { html, navbar, oneAtATime, showProblem, type TemplateResult, texts, when } from '../../services/ui';

const t = texts('corpPages', 'voucherEditor');

export interface VoucherForm<Written = object> {
  /** `isChecked`: the user has tried to save it, so what keeps it from that is marked. */
  view(isChecked: boolean): TemplateResult;
  /** What is still missing, or wrong. */
  problem(): string | undefined;
  /** How it is saved, once there is no problem. `voucher`: what is written, which `params` may hold under a name. */
  saving(): Omit<Saving, 'done'> & { voucher: Written };
}

/** A page on which a manager writes a voucher, or changes one that is stored. `read` gets all that its form needs. */
export abstract class VoucherEditor<Form extends VoucherForm<Written>, Written> extends DocumentScreen<Form> {
  protected readonly unsaved = new UnsavedDocument<Form>();
  protected abstract readonly stored: { mayBecome(written: Written): Promise<boolean> };
  private way = new DocumentSaving();
  private isChecked = false;

  protected abstract title(): string;

  override pageInit() {
    this.isChecked = false;
    this.document = this.unsaved.open();
    if (this.document) return;
    this.way = new DocumentSaving();
    super.pageInit();
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.unsaved.close();
  }

  /** For the form: the user has changed something in it. */
  protected readonly changed = () => {
    if (this.document) this.unsaved.typed(this.document);
    this.update();
  };

  private readonly save = oneAtATime(async () => {
    const { page } = this;
    const form = this.document!;
    const problem = form.problem();
    this.isChecked = true;
    this.update();
    if (problem) {
      showProblem(problem, page.container);
      return;
    }
    const { voucher, ...saving } = form.saving();
    if (await this.stored.mayBecome(voucher)) await this.way.send({ ...saving, done: t('保存成功') }, page);
  });

  view() {
    const button = () => html`<button class="button wide" @click=${this.save}>${t('确定')}</button>`;
    return html`
      ${navbar({ title: this.title() })}
      <div class="page-content">${this.content((form) => form.view(this.isChecked))}</div>
      ${when(this.document, () => html`<footer class="bottom-bar">${button()}</footer>`)}`;
  }
}
