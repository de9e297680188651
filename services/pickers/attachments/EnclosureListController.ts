/*
 * Lists a document's files with a download button each, and exports the download routine that
 * other screens can call too. The routine first resolves the file's address and then picks one of
 * three ways to open it, depending on the host it runs in. Failures end in a toast and are not
 * thrown on to the caller.
 */
import { outsideAddress } from '../../../app/device';
import { isQelApp, shell } from '../../../app/host';
import { publish } from '../../../app/pageLoader';
import { type Page, Screen } from '../../../app/Screen';
import { type Attachment, completeAttachment } from '../../../records/attachment';
import { html, navbar, oneAtATime, texts, toast } from '../../ui';
import { attachmentList } from './attachmentView';

const t = texts('services', 'enclosureList');

/** Hands a file to whatever opens files here. */
export async function download({ cUrl = '' }: Attachment): Promise<void> {
  // A file without cUrl is looked up as ''. The result is checked before the host is, so none of
  // the three ways gets an empty address.
  const address = outsideAddress(cUrl);
  const native = shell();
  if (!address) {
    toast(t('下载文件失败!'), 'error');
  } else if (native) {
    try {
      native.runtime.openURL(address);
    } catch (failure) {
      toast(t('下载文件失败!'), 'error');
      native.ui.toast(String(failure));
    }
  } else if (isQelApp()) {
    try {
      // Awaited so that success is announced only after the bridge has finished, and a rejection
      // lands in the catch.
      await window.HvQelBridge!.downloadFile({ url: address });
      toast(t('文件已下载!'), 'success');
    } catch (failure) {
      toast(JSON.stringify(failure), 'error');
    }
  } else {
    window.open(address, '_blank', 'noopener');
  }
}

/** The files of a document, to look at and to download. */
export class EnclosureListController extends Screen {
  private files: Attachment[] = [];
  private download = oneAtATime(download);

  pageInit({ query: { files, list } }: Page) {
    // An empty files array counts as none given and falls back to list; with neither, the screen
    // shows an empty list.
    this.files = (files?.length ? files : (list ?? [])).map(completeAttachment);
  }

  view() {
    return html`
      ${navbar({ title: t('附件') })}
      <div class="page-content">
        ${attachmentList(
          this.files,
          (file) =>
            html`<button class="button outline small" @click=${() => this.download(file)}>${t('下载')}</button>`,
        )}
      </div>`;
  }
}
publish({ EnclosureListController });
