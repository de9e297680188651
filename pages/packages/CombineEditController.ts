/*
 * Lets the user change a package that was already put together, and saves it or hands it back
 * depending on where it came from. An id in the query means a package of the cart: it is fetched
 * from there and the cart is updated. Without one, the lines in details are the source and the
 * result returns to the calling page. The form and the total bar share one selection, which holds
 * just this package.
 */
import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import type { Page } from '../../app/Screen';
import { orderingFor } from '../../app/session';
import { back, leave } from '../../app/views';
import { masked, price } from '../../services/goods/productView';
import { totalBar } from '../../services/goods/totalBar';
import { LoadedScreen } from '../../services/screens/LoadedScreen';
import { html, navbar, oneAtATime, showError, texts, toast, when } from '../../services/ui';
import { isWhole } from './isWhole';
import { PackageForm } from './PackageForm';
import { PackageSelection } from './PackageSelection';
import { fetchFromCart, fetchOrdered } from './packageRequests';

const t = texts('pages', 'combineEdit');

/**
 * Puts a package together anew: one of the cart, which is saved there, or the lines of one in an order, which is
 * handed back.
 */
export class CombineEditController extends LoadedScreen<PackageForm> {
  private selection = new PackageSelection();

  private readonly confirm = oneAtATime(() => this.finish());

  override pageInit(page: Page) {
    // Replaced before the base class takes over, because read() puts the loaded package into the
    // selection that it finds here.
    this.selection = new PackageSelection();
    super.pageInit(page);
  }

  protected async read() {
    const { selection } = this;
    const { id, details } = this.page.query;
    const choice = await (id ? fetchFromCart(id) : fetchOrdered(details));
    if (!choice) return undefined;
    // The selection and the form hold the same choice object, so what is changed in the form shows
    // in the total and in the lines that are saved.
    selection.packages = [choice];
    return new PackageForm(choice, selection, () => this.update());
  }

  private async finish() {
    if (!isWhole(this.selection)) return;
    if (this.page.query.id) await this.save();
    else await back({ combine: this.data!.choice.trimmed() });
  }

  private async save() {
    // Remembered before the request, so that leave() is given the page that was saved even if
    // another has come up since.
    const { page } = this;
    const reply = await rest.postData({
      url: router.HTTP_SHOPPINGCART_UPDATECOMGROUPCARTS,
      params: { carts: this.selection.lines() },
      showPreloader: true,
      error: showError,
    });
    // After a failed update the user stays on the page with the changes still in the form.
    if (!reply) return;
    toast(t('更新购物车成功'), 'tips');
    await leave(page);
  }

  view() {
    const { data: form, selection } = this;
    const bar = () =>
      totalBar({
        amount: selection.total(),
        note: html`<span class="goods-unit-price">${t('节省:')}${price(masked(selection.saved()))}</span>`,
        button: { text: t('确认修改'), tapped: this.confirm },
      });
    return html`
      ${navbar({ title: form?.choice.record.cName ?? '', note: orderingFor() })}
      <div class="page-content">${this.content((form) => form.view())}</div>
      ${when(form, bar)}`;
  }
}
publish({ CombineEditController });
