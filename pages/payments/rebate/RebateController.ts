/*
 * Lists rebates page by page, narrowed to the organisations named in the query. The list asks
 * fetchPage for rows and calls update when there is something to draw, and each row becomes a
 * card. What a card shows depends on two things: whether the rebate is in goods or in money, and
 * the state that rebateState derives from what is left and the end date.
 */
import { publish } from '../../../app/pageLoader';
import { equals, fetchPage } from '../../../app/query';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import type { RebateRow } from '../../../records/rebate';
import { couponAmount } from '../../../services/documents/couponCard';
import { rebateCard } from '../../../services/documents/rebateCard';
import { inCurrencyOf, signedMoney, unitOf } from '../../../services/goods/productView';
import { empty, html, icon, navbar, PagedList, pagedContent, texts } from '../../../services/ui';
import { rebateState } from './rebateState';

const t = texts('pages', 'rebate');

/** A tall phone shows more of them. */
const pageSize = () => (screen.height < 900 ? 10 : Math.ceil(screen.height / 110));

/** The customer's rebates, with what is left of them. */
export class RebateController extends Screen {
  private list = new PagedList<RebateRow>(
    (page) => this.fetchPage(page),
    () => this.update(),
    ({ cRebateNo }) => cRebateNo,
  );

  /**
   * Wraps each drawing, because signedMoney and its like are called in the templates without being
   * told a currency.
   */
  override update() {
    inCurrencyOf(unitOf(this.page.query.bizId), () => super.update());
  }

  pageInit() {
    void this.list.restart();
  }

  /**
   * An absent or empty id adds no condition, so the list is then not narrowed by it. Ids come from
   * the query as texts and are sent as numbers.
   */
  private fetchPage(page: number) {
    const { bizId, orgId } = this.page.query;
    return fetchPage<RebateRow>({
      url: router.HTTP_REBATE_LISTSCHEMA,
      within: 'querySchema',
      conditions: [
        ...(bizId ? [equals('bizId', Number(bizId))] : []),
        ...(orgId ? [equals('salesOrgId', Number(orgId))] : []),
      ],
      page,
      pageSize: pageSize(),
    });
  }

  view() {
    return html`
      ${navbar({ title: t('我的返利') })}
      ${pagedContent({
        list: this.list,
        rows: (rebates) => html`${rebates.map((rebate) => this.card(rebate))}`,
        empty: empty({ icon: icon('badge-percent'), text: t('您还没有可用的返利喔！') }),
        end: t('没有更多了哦〜'),
      })}`;
  }

  private card(rebate: RebateRow) {
    const { cUseWayCode, cUseWayName, fSurplusMoney = 0, fRebateMoney = 0, totalQuantity, iSurplusQuantity } = rebate;
    // Goods are counted, so such a rebate shows pieces left and in total; the others show money,
    // with a missing amount taken as 0.
    const amount =
      cUseWayCode === 'NUMBERPRODUCT'
        ? html`<b>${iSurplusQuantity}</b><span>${t('总量:')}${totalQuantity}</span>`
        : html`${couponAmount(fSurplusMoney)}<span>${t('总额:')}${signedMoney(fRebateMoney)}</span>`;
    // The empty text for USABLE does double duty: it leaves out the separator after the way of
    // use, and it makes isOver false.
    const state = { FINISH: t('已用完'), TIMEOUT: t('已过期'), USABLE: '' }[rebateState(rebate)];
    return html`
      <section class="card">
        ${rebateCard({
          rebate,
          amount,
          periodLabel: t('使用期限：'),
          more: html`<span class="cell-note">${cUseWayName}${state && ` · ${state}`}</span>`,
          isOver: !!state,
        })}
      </section>`;
  }
}
publish({ RebateController });
