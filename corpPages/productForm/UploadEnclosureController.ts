/*
 * Manages a product's files with the shared attachment screen, given the product's list and a view
 * of its own. Changes are not saved from here, because they belong to a draft that is saved later.
 */
import { publish } from '../../app/pageLoader';
import type { Page } from '../../app/Screen';
import { uploadInput } from '../../services/device/upload';
import { AttachmentManageController } from '../../services/pickers/attachments/AttachmentManageController';
import { html, navbar, texts } from '../../services/ui';

const t = texts('corpPages', 'uploadEnclosure');

/** The files of a product. */
export class UploadEnclosureController extends AttachmentManageController {
  override pageInit(page: Page) {
    // The query is replaced, not extended: the base screen receives only papers, which is the same
    // array the opener passed as files.
    super.pageInit({ ...page, query: { papers: page.query.files } });
  }

  /** What becomes of its files is saved with the product. */
  protected override isSaved() {
    return false;
  }

  override view() {
    return html`
      ${navbar({ title: t('上传附件'), back: this.leave })}
      <div class="page-content">${this.list()}</div>
      <div class="bottom-bar">
        <label class="button wide">${t('上传')}${uploadInput(this.add, { anySize: true })}</label>
      </div>`;
  }
}
publish({ UploadEnclosureController });
