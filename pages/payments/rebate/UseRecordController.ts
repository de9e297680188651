/*
 * Shows the orders that used one granted product, found by the id in the query. read fetches them,
 * and view draws a row for each with its quantity, or a notice when there are none.
 */
import { publish } from '../../../app/pageLoader';
import { readUnmasked } from '../../../app/readUnmasked';
import { format, router } from '../../../app/router';
import type { RebateUse } from '../../../records/rebate';
import { DocumentScreen } from '../../../services/documents/DocumentScreen';
import { empty, html, icon, navbar, texts } from '../../../services/ui';
import { useRow } from './rebateView';

const t = texts('pages', 'useRecord');

/** Which orders have taken a product that a rebate grants. */
export class UseRecordController extends DocumentScreen<RebateUse[]> {
  /**
   * Keeps "no answer" apart from "nothing used": undefined from the server is passed on, while
   * null becomes an empty list. Without an id nothing is asked, and the list is empty too.
   */
  protected async read() {
    const { id } = this.page.query;
    const uses = id ? await readUnmasked<RebateUse[]>(format(router.HTTP_REBATE_GETREBATERPRECORDLIST, id)) : undefined;
    return id && uses === undefined ? undefined : (uses ?? []);
  }

  view() {
    return html`
      ${navbar({ title: t('使用记录') })}
      <div class="page-content">
        ${this.content((uses) =>
          uses.length > 0
            ? html`<section class="card">${uses.map((use) => useRow(use, String(use.quantity)))}</section>`
            : empty({ icon: icon('history'), text: t('啊哦，还没有相关的信息～') }),
        )}
      </div>`;
  }
}
publish({ UseRecordController });
