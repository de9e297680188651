import { isWeiXin } from '../../../app/host';
import { publish } from '../../../app/pageLoader';
import { format, router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { back } from '../../../app/views';
import { type Attachment, completeAttachment } from '../../../records/attachment';
import { frames } from '../../device/frames';
import { uploadInput } from '../../device/upload';
import { FileDeletion } from '../../documents/FileDeletion';
import { confirm, html, ignoreSecondTap, navbar, oneAtATime, texts, toast } from '../../ui';
import { attachmentList } from './attachmentView';
import { download } from './EnclosureListController';

const t = texts('services', 'attachmentManage');

const DELETIONS: Partial<Record<string, string>> = {
  order: router.HTTP_ORDER_DELORDERATTACHMENT,
  saleReturn: router.HTTP_SALERETURN_DELSALERETURNATTACHMENT,
};

/** The request that deletes an attachment which was saved with a document of this kind. */
const deletion = (orderType = '', id: number): [url: string, params: object] =>
  orderType === 'expense'
    ? [format(router.HTTP_EXPENSEORDER_DELORDERATTACHMENT, id), { _method: 'DELETE' }]
    : [DELETIONS[orderType] ?? router.HTTP_ORDER_DELVOUCHERATTACHMENT, { id }];

/** Adds files to a document that is being edited, and takes them away. The list is the opener's own. */
export class AttachmentManageController extends Screen {
  private files: Attachment[] = [];
  private orderType?: string;
  protected readonly anySize: boolean = false;
  private readonly deletion = new FileDeletion();

  pageInit({ query }: Page) {
    this.files = query.papers ?? [];
    this.orderType = query.orderType;
    for (const file of this.files) completeAttachment(file);
  }

  protected leave = () => void back({ files: this.files });

  /** Whether the server has to be told that it is gone. */
  protected isSaved({ id }: Attachment): boolean {
    return !!id;
  }

  private remove = oneAtATime(async (file: Attachment) => {
    const { files } = this;
    const isSaved = this.isSaved(file);
    if (isSaved && !(await this.deleteSaved(file))) return;
    files.splice(files.indexOf(file), 1);
    this.update();
    ignoreSecondTap();
  });

  /** Answers whether it is gone. */
  private async deleteSaved({ id }: Attachment): Promise<boolean> {
    if (!(await confirm(t('是否确定要删除此条附件信息？')))) return false;
    const gone = await this.deletion.send(id!, ...deletion(this.orderType, id!));
    if (gone === 'now') toast(t('删除成功'), 'success');
    return !!gone;
  }

  /** In WeChat a file takes the place of the client, and all that is being written would be lost: there it lies over it. */
  private open = oneAtATime(async (file: Attachment) => {
    if (isWeiXin()) frames({ url: file.cUrl!, isFullScreen: true, addParams: false });
    else await download(file);
  });

  protected add = (file: Attachment) => {
    this.files.push(completeAttachment(file));
    this.update();
  };

  view() {
    return html`
      ${navbar({
        title: t('附件'),
        back: this.leave,
        right: html`<label class="navbar-link">${t('添加')}${uploadInput(this.add, { anySize: this.anySize })}</label>`,
      })}
      <div class="page-content">${this.list()}</div>`;
  }

  protected list() {
    return attachmentList(
      this.files,
      (file) => html`<button class="button danger small" @click=${() => this.remove(file)}>${t('删除')}</button>`,
      this.open,
    );
  }
}

/** The same screen as the checkout opens it, whose files may be of any size. Tenant scripts extend the two apart. */
class EnclosureListModifyController extends AttachmentManageController {
  protected override readonly anySize = true;
}

publish({ AttachmentManageController, EnclosureListModifyController });
