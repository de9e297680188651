/*
 * Loads one product by the pid and bizid in the page query and shows it read-only in three parts:
 * its fields, its parameters and links to further pages. view hands a drawing function to content,
 * which supplies the product that read fetched. The pages behind the links get their data from
 * this product through the query, so SKUs, description, pictures and attachments all come from the
 * one reply.
 */
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { session } from '../../../app/session';
import { open } from '../../../app/views';
import type { Numeric } from '../../../records/decimal';
import { money } from '../../../services/goods/productView';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { html, icon, navbar, nothing, showError, shownField, texts, toast, when } from '../../../services/ui';
import type { ManagedProduct } from './managedProduct';

const t = texts('corpPages', 'productDetailManage');

/** "主：袋;辅：箱（1箱=12袋）" */
function unitsInWords({ oUnit, oProductAuxUnit }: ManagedProduct): string {
  // The auxiliary part depends on the name of the auxiliary unit: without it the text ends after
  // the main unit, as in "主：袋;".
  const main = oUnit?.cName ?? '';
  const auxiliary = oProductAuxUnit?.oUnit?.cName;
  const rate = oProductAuxUnit?.iConversionRate ?? '';
  return t('主：{0};', main) + (auxiliary ? t('辅：{0}（1{0}={1}{2}）', auxiliary, rate, main) : '');
}

/** Leads to a part of the product. Where there is none, a tap says so. */
const link = (label: string, isThere: unknown, missing: string, follow: () => void) => html`
  <button class="cell" ?disabled=${!isThere && !missing} @click=${() => (isThere ? follow() : toast(missing, 'tips'))}>
    <span class="cell-text">${label}</span>
    ${isThere ? icon('chevron-right') : html`<span class="cell-value">${t('无')}</span>`}
  </button>`;

/** A product as its supplier keeps it, to be read. */
export class productDetailManageController extends LoadedScreen<ManagedProduct> {
  protected async read() {
    const reply = await rest.getJSON<{ product?: ManagedProduct } | null>({
      url: router.HTTP_PRODUCT_GETCORPPRODUCT,
      params: { id: this.page.query.pid, bizProductId: this.page.query.bizid },
      error: showError,
      isAwaited: true,
    });
    // Gives undefined when the reply, its data or the product in it is missing.
    return reply?.data?.product;
  }

  view() {
    return html`
      ${navbar({ title: t('商品详情') })}
      <div class="page-content">
        ${this.content((product) => html`${this.fields(product)} ${this.parameters(product)} ${this.links(product)}`)}
      </div>`;
  }

  private fields(product: ManagedProduct) {
    const { oUnit, fSalePrice, iMinOrderQuantity } = product;
    // The order here is the order on screen. Organisation and unit are spread in, so their rows
    // vanish altogether when they don't apply; the others are passed to shownField even without a
    // value. Price and minimum quantity are compared with null, which also catches undefined but
    // lets 0 through as a real value. A minimum of 6 with the unit 箱 reads "6箱".
    const rows: (readonly [label: string, value?: Numeric | null])[] = [
      [t('商品编码'), product.cCode],
      [t('商品名称'), product.cName],
      ...(session.context?.isShowOrgs ? [[t('所属组织'), product.orgName] as const] : []),
      [t('ERP产品编码'), product.cERPCode],
      [t('商品条形码'), product.cBarCode],
      [t('卖点'), product.oProductSub?.titleMemo],
      [t('商品分类'), product.oProductClass?.cName],
      [t('规格模板'), product.oPSPTemplate?.cName],
      [t('辅助商品分类'), product.lsSecondaryClasses?.map(({ name }) => name).join('; ')],
      ...(oUnit ? [[t('计量单位'), unitsInWords(product)] as const] : []),
      [t('销售价格'), fSalePrice == null ? '' : t('{0}元', money(fSalePrice))],
      [t('起订量'), iMinOrderQuantity == null ? '' : `${iMinOrderQuantity}${oUnit?.cName ?? ''}`],
      [t('是否推荐'), product.bRecommended ? t('是') : t('否')],
      [t('排序号'), product.iOrder],
    ];
    return html`
      <section class="card">
        ${rows.map(([label, value]) => shownField(label, value))}
      </section>`;
  }

  private parameters({ lsProductParameters }: ManagedProduct) {
    // Missing, null and empty lists all end here, so the card's title never stands alone.
    if (!lsProductParameters?.length) return nothing;
    return html`
      <section class="card">
        <h2 class="card-title">${t('商品参数')}</h2>
        ${lsProductParameters.map(({ cName, cParamValue }) => shownField(cName, cParamValue))}
      </section>`;
  }

  private links(product: ManagedProduct) {
    // SKUs and description keep their rows when there is nothing to open, and a tap then shows the
    // message. Pictures and attachments pass an empty message instead, which disables the button.
    // Their rows appear once the list itself exists, even if empty: an empty lsAlbums gives
    // "商品图册(0)", disabled, while null gives no row.
    const { hasSpecs, oProductSub, lsAlbums, lsAttachments } = product;
    const description = oProductSub?.description;
    const album = lsAlbums?.length;
    const files = lsAttachments?.length;
    return html`
      <section class="card">
        ${link(t('商品SKU'), hasSpecs, t('该商品无相关SKU信息'), () =>
          open('corpPages/commoditySKU.html', { productInfo: product }),
        )}
        ${link(t('商品描述'), description, t('该商品无相关描述信息'), () =>
          open('corpPages/productDescription.html', { description }),
        )}
        ${when(lsAlbums, () =>
          link(t('商品图册({0})', album!), album, '', () =>
            open('corpPages/productImgList.html', { imgList: lsAlbums }),
          ),
        )}
        ${when(lsAttachments, () =>
          link(t('附件({0})', files!), files, '', () =>
            open('pages/enclosureList.html', { list: lsAttachments, isCorp: true }),
          ),
        )}
      </section>`;
  }
}
publish({ productDetailManageController });
