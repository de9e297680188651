import { publish } from '../../../app/pageLoader';
import { Screen } from '../../../app/Screen';
import { html, navbar, showPictures, texts } from '../../../services/ui';

const t = texts('corpPages', 'productImgList');

/** The pictures of a product below each other; a tap enlarges one. */
export class productImgListController extends Screen {
  view() {
    const { imgList = [] }: { imgList?: { imgUrl?: string }[] } = this.page.query;
    const album = imgList.flatMap(({ imgUrl }) => imgUrl || []);
    // The server keeps each picture in two sizes.
    const large = album.map((address) => address.replace(/!PM$/, '!PL'));
    return html`
      ${navbar({ title: t('商品图册') })}
      <div class="page-content">
        ${album.map(
          (address, index) => html`
            <button class="album-picture" @click=${() => showPictures(large, index)}>
              <img src=${address} alt=${t('商品图片')} loading="lazy" />
            </button>`,
        )}
      </div>`;
  }
}
publish({ productImgListController });
