/*
 * Shows a product's album and lets pictures be added and removed. Both actions change the array
 * received from the opener, so the opener sees them even without reading the result that leave
 * sends back.
 */
import { publish } from '../../app/pageLoader';
import { type Page, Screen } from '../../app/Screen';
import { back } from '../../app/views';
import type { AlbumPicture } from '../../records/newProduct';
import { addPicture } from '../../services/device/pictures';
import { photos } from '../../services/documents/photos';
import { html, navbar, oneAtATime, texts } from '../../services/ui';

const t = texts('corpPages', 'uploadPic');

/** The pictures of a product. The list is the opener's own. */
export class UploadPicController extends Screen {
  private files: AlbumPicture[] = [];

  pageInit({ query }: Page) {
    // The array must not be copied, as the opener counts on its own list being changed.
    this.files = query.files ?? [];
  }

  private leave = () => void back({ files: this.files });

  private add = oneAtATime(async () => {
    // Held before the upload starts, so the picture joins the list it was meant for even if
    // pageInit has set another one since.
    const { files } = this;
    const file = await addPicture('mf/uploadAlbum', 'products');
    if (!file) return;
    // WeChat's way knows the picture by its address alone.
    files.push({ ...file, imgUrl: (file as AlbumPicture).imgUrl ?? file.cUrl });
    this.update();
  });

  private remove = (index: number) => {
    // Splicing in place keeps the opener's list in step; assigning a filtered copy would not.
    this.files.splice(index, 1);
    this.update();
  };

  view() {
    return html`
      ${navbar({ title: t('上传商品图册'), back: this.leave })}
      <div class="page-content">
        <section class="card album">
          ${photos({
            addresses: this.files.map(({ imgUrl }) => imgUrl),
            edit: { add: this.add, addLabel: t('上传图片'), remove: this.remove },
          })}
        </section>
      </div>`;
  }
}
publish({ UploadPicController });
