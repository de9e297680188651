import { readUnmasked } from '../../app/readUnmasked';
import type { Params } from '../../app/request';
import { rest } from '../../app/rest';
import { type Page, Screen } from '../../app/Screen';
import { leave } from '../../app/views';
import type { RequestBody } from '../../records/shown';
import { inCurrencyOf, type OfUnit } from '../goods/productView';
import {
  confirm,
  empty,
  html,
  icon,
  loadFailed,
  readAgain,
  showError,
  skeletonRows,
  type TemplateResult,
  texts,
  toast,
} from '../ui';
import { askReason } from './askReason';
import { type Agreed, checkStillAsRead } from './checkStillAsRead';

const t = texts('services', 'documentScreen');

/** What the server shall do with a document. */
interface Action<Document> {
  url: string;
  params?: RequestBody;
  /** Said to the user afterwards. */
  done: string;
  /** What the user is asked before. */
  question?: string;
  /** What the user has read and agrees to: if it has changed, he sees that first. */
  agreed?: (document: Document) => Agreed;
}

/** Stands in the place of a document that the server doesn't show any more. `reason`: what it has said. */
export const documentGone = (reason: string | undefined, retry: () => void): TemplateResult =>
  empty({
    icon: icon('file-x'),
    text: reason || t('单据不存在或已删除'),
    action: html`<button class="button soft" @click=${retry}>${t('重新加载')}</button>`,
  });

/** One document and what can be done with it. */
export abstract class DocumentScreen<Document> extends Screen {
  /** Absent until it has been read, null where there is none any more. */
  protected document?: Document | null;
  private hasFailed = false;
  private refusal?: { message?: string };

  /** For `read`: the server says no. Its reason takes the place of the document, which may have been deleted. */
  protected readonly refused = (refusal: { message?: string }) => {
    this.refusal = refusal;
    showError(refusal);
  };

  protected abstract read(): Promise<Document | null | undefined>;

  /** For `read`: a document about the user's own money that is only looked at here. */
  protected async readMoney(url: string, params?: Params): Promise<Document | null | undefined> {
    return readUnmasked<Document>(url, params, this.refused);
  }

  /** What says whose document it is, and so in which currency its amounts are. */
  protected get record(): OfUnit | null | undefined {
    return this.document as OfUnit | null | undefined;
  }

  override update() {
    inCurrencyOf(this.record, () => super.update());
  }

  pageInit() {
    void this.restart();
  }

  protected async restart() {
    this.document = undefined;
    this.hasFailed = false;
    this.update();
    await this.renew();
  }

  /** Reads it again while the user goes on looking at it. Answers whether it is still there. */
  protected async renew(): Promise<boolean> {
    const { page } = this;
    this.refusal = undefined;
    const document = await this.read();
    if (page !== this.page) return false;
    if (document !== undefined || this.refusal) this.document = document ?? null;
    this.hasFailed = this.document === undefined;
    this.update();
    return !!document;
  }

  /** After something has been done, the user goes back. After a refusal he sees the document as it is now. */
  protected async follow(isDone: boolean, page: Page) {
    if (isDone) await leave(page);
    else if (page === this.page) await readAgain(this.renew());
  }

  /** Reads the document again. Answers whether it still says what the user has read. */
  protected isStillAsRead(agreed: (document: Document) => Agreed): Promise<boolean> {
    return checkStillAsRead(
      () => (this.document ? agreed(this.document) : undefined),
      () => this.renew(),
    );
  }

  /** Answers whether it has been done; if not, the user has been told why. */
  protected async act({ url, params, done, question, agreed }: Action<Document>): Promise<boolean> {
    const { page } = this;
    if (question && !(await confirm(question))) return false;
    if (agreed && !(await this.isStillAsRead(agreed))) return false;
    const reply = await rest.postData({ url, params, showPreloader: true, error: showError });
    const isDone = reply?.code === 200;
    if (isDone) toast(done, 'success');
    await this.follow(isDone, page);
    return isDone;
  }

  /** Sends the document back, with a reason. */
  protected reject(actionFor: (reason: string) => Omit<Action<Document>, 'done'>) {
    askReason({
      title: t('驳回理由'),
      hint: t('请输入驳回理由'),
      send: (reason) => this.act({ ...actionFor(reason), done: t('驳回成功') }),
    });
  }

  /** The document, or what stands in its place. */
  protected content(view: (document: Document) => TemplateResult): TemplateResult {
    if (this.hasFailed) return loadFailed(() => void this.restart());
    if (this.document === null) return documentGone(this.refusal?.message, () => void this.restart());
    return html`${this.document ? view(this.document) : skeletonRows()}`;
  }
}
