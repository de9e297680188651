/*
 * Lists the units of measure and leads to the page where one is added or looked at. The list
 * fetches them and has the screen redrawn through update, and rows draws what it is handed. Which
 * way the next page opens is told by the action in its address.
 */
import { publish } from '../../app/pageLoader';
import { router } from '../../app/router';
import { session } from '../../app/session';
import { open } from '../../app/views';
import type { KeptUnit } from '../../records/unit';
import { fetchWhole, RecordListScreen } from '../../services/screens/RecordListScreen';
import { html, icon, PagedList, texts } from '../../services/ui';

const t = texts('corpPages', 'unitsList');

/** The units in which the supplier's products are counted. */
export class UnitsListController extends RecordListScreen<KeptUnit> {
  protected readonly list = new PagedList<KeptUnit>(
    () => fetchWhole(router.HTTP_PRODUCT_GETUNITS),
    () => this.update(),
  );

  protected words() {
    return { title: t('计量单位'), icon: icon('ruler'), none: t('还没有计量单位') };
  }

  /**
   * This is the condition that AdUnitsController uses for mayChange, so the two have to change
   * together. Without a context in the session, adding is allowed.
   */
  protected override get mayAdd() {
    return !session.context?.isProductCenterEnv;
  }

  protected add() {
    void open('corpPages/adUnits.html?action=add');
  }

  protected rows(units: KeptUnit[]) {
    const show = (id: number) => open(`corpPages/adUnits.html?action=view&id=${id}`);
    return html`
      <section class="card">
        ${units.map(
          ({ id, name, code }) => html`
            <button class="cell" @click=${() => show(id)}>
              <span class="cell-text">${name}</span><span class="cell-value">${code}</span>${icon('chevron-right')}
            </button>`,
        )}
      </section>`;
  }
}
publish({ UnitsListController });
