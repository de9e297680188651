import { option } from '../../../app/options';
import { archive } from '../../../records/defines';
import type { Order, OrderDetail } from '../../../records/order';
import { remarksFoot } from '../../../services/documents/lineDetails';
import { type LineEntry, splitPackages, toEntries } from '../../../services/documents/orderGoods';
import { promotionTag } from '../../../services/goods/promotions/promotionsLink';
import { showDefines } from '../../../services/pickers/useDefines/editDefines';
import { DrawnRows, guard, html, icon, repeat, type TemplateResult, texts, when } from '../../../services/ui';
import { entryView, type LineActions } from './entryView';
import type { OrderScreen } from './openedOrder';

const t = texts('pages', 'orderGoods');

const inOrder = (lines: OrderDetail[]): LineEntry[] => {
  const entries = toEntries(lines);
  return [...entries.filter(({ kind }) => kind === 'sale'), ...entries.filter(({ kind }) => kind !== 'sale')];
};

/** How many products, gifts and rebate goods an order lists. */
export const countEntries = ({ oOrderDetails }: Order): number => toEntries(oOrderDetails).length;

/** The goods of an order, to be read. */
export class OrderGoods implements LineActions {
  private readonly drawn: DrawnRows;
  isFolded = false;

  constructor(
    private readonly screen: OrderScreen,
    /** Closes or opens a line. */
    readonly turn: (line: OrderDetail) => void,
  ) {
    this.drawn = new DrawnRows(() => screen.update());
  }

  /** Shows what the tenant's own fields say of a line. */
  readonly showFields = (line: OrderDetail) => {
    const { realOrder, side } = this.screen.opened;
    const real = realOrder.oOrderDetails.find(({ id }) => id === line.id) ?? line;
    const { iStockId, oStock, dSendDate, iTransactionTypeId, oTransactionType, iSaleOrgId, cSaleOrgName } = real;
    const useDefines = {
      ...real.oOrderDetailDefine,
      ...(iStockId && { iStockId: oStock?.cName }),
      ...(oStock && { stock: { id: iStockId, name: oStock.cName } }),
      ...(dSendDate && { dSendDate }),
      ...(side !== 'customer' &&
        iTransactionTypeId && {
          iTransactionTypeId,
          transaction: { id: oTransactionType?.id, name: oTransactionType?.cName },
        }),
      ...(option('SHOWAGENTORG') !== 'NONE' && iSaleOrgId && { simpleOrg: { iSaleOrgId, cSaleOrgName } }),
    };
    showDefines({ archiveType: archive.orderLine, orderType: 'order', bizId: real.bizId, useDefines });
  };

  view(): TemplateResult {
    const { order } = this.screen.opened;
    const { packages, others } = splitPackages(order.oOrderDetails, order.oOrderDetailGroups);
    const entries = inOrder(others);
    const fold = () => {
      this.isFolded = !this.isFolded;
      this.screen.update();
    };
    const rows = () => html`
      ${packages.map(
        ({ group, lines }) => html`
          <section class="line-package">
            <header class="line-title">${promotionTag(group.iPreType)}<b>${group.cApportionName}</b></header>
            ${inOrder(lines).map((entry) => entryView(this.screen.opened, entry, true, this))}
            <footer class="line-count">${t('套数：')}${group.iGroupQuantity}</footer>
          </section>`,
      )}
      ${repeat(
        entries.slice(0, this.drawn.count),
        ({ key }) => key,
        (entry) => guard(entry.lines, () => entryView(this.screen.opened, entry, false, this)),
      )}
      ${this.drawn.more(entries.length)} ${remarksFoot({ cOrderNo: order.cOrderNo })}`;
    return html`
      <section class="card">
        <header class="card-title line-head">
          <span class="line-heading">${t('货品清单（{0}）', countEntries(order))}</span>
          <button class="line-tool" aria-label=${this.isFolded ? t('展开') : t('收起')} @click=${fold}>
            ${icon(this.isFolded ? 'chevron-down' : 'chevron-up')}
          </button>
        </header>
        ${when(!this.isFolded, rows)}
      </section>`;
  }
}
