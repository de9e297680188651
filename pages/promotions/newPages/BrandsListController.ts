/*
 * Draws two groups of placeholder tiles and a control that scrolls to either of them. Before that,
 * preprocess requests products and passes the content on only when a reply has come; the tiles
 * themselves take nothing from the reply.
 */
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { busy, html, navbar, productPicture, segments, showError, texts } from '../../../services/ui';

const t = texts('pages', 'brandsList');

const GROUPS = [1, 2];
/**
 * Sets both the page size of the request and the number of tiles in each group.
 */
const TILES = 8;

/** Holds the place of a page of brands: it looks the same for everybody. No screen leads here, but an address may. */
export class BrandsListController extends Screen {
  private group!: number;

  /**
   * next is called only for a truthy reply. After a failed request the content isn't handed on,
   * and showError is what the request was given to report it.
   */
  async preprocess(content: HTMLElement, _url: string, next: (content: HTMLElement) => void) {
    const products = rest.getJSON({
      url: router.HTTP_PRODUCT_GETMUPPRODUCTS,
      params: { pageIndex: 1, pageSize: TILES, useCache: true, needPrice: true },
      isAwaited: true,
      error: showError,
    });
    if (await busy(products)) next(content);
  }

  pageInit() {
    this.group = GROUPS[0]!;
  }

  /**
   * The section is found by the data-group attribute that view writes, so both must use the same
   * number. view draws every group whichever is chosen, so the target is there even if the update
   * hasn't been rendered yet.
   */
  private show(group: number) {
    this.group = group;
    this.update();
    this.page.container.querySelector(`[data-group="${group}"]`)?.scrollIntoView({ behavior: 'smooth' });
  }

  view() {
    const name = (group: number) => t('示例分组{0}', group);
    const tiles = Array.from({ length: TILES }, () => html`<div class="class-tile">${productPicture(undefined)}</div>`);
    return html`
      ${navbar({ title: t('大牌驾到') })}
      ${segments({
        items: GROUPS.map((group) => ({ value: group, text: name(group) })),
        value: this.group,
        choose: (group) => this.show(group),
      })}
      <div class="class-content">
        ${GROUPS.map(
          (group) => html`
            <section data-group=${group}>
              <h2 class="class-heading">${name(group)}</h2>
              <div class="class-tiles">${tiles}</div>
            </section>`,
        )}
      </div>`;
  }
}
publish({ BrandsListController });
