/*
 * Shows the carrier's details of a return and, while the goods are on their way, their latest
 * known whereabouts. `load` fetches the tracking and calls `changed` when it has come; `view` can
 * be drawn at any moment and leaves the live row out until then.
 */
import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { open } from '../../../../app/views';
import type { Tracking } from '../../../../records/logistics';
import type { SaleReturn } from '../../../../records/saleReturn';
import { infoRow } from '../../../../services/documents/orderParts';
import { trackingPage } from '../../../../services/documents/trackingPage';
import { html, type TemplateResult, texts, when } from '../../../../services/ui';

const t = texts('pages', 'returnLogistics');

/** How goods travel back, and where they are. */
export class ReturnLogistics {
  /**
   * Undefined or null means no live row. An empty object means that the carrier was reached but
   * had nothing to tell: the row shows without a text.
   */
  private tracking?: Tracking;
  /** The request for the waybill as it is now. */
  private asked?: Promise<unknown>;

  constructor(private readonly changed: () => void) {}

  async load({ cSaleReturnStatus, iLogisticWayId, cLogisticsBillNo }: SaleReturn): Promise<void> {
    this.tracking = undefined;
    // Cleared before the early return too, so a late answer to an earlier request finds no match
    // and is dropped.
    this.asked = undefined;
    if (cSaleReturnStatus !== 'SALERETURNING' || !iLogisticWayId || !cLogisticsBillNo) return;
    const asked = rest.getJSON<Tracking | null>({
      url: router.HTTP_DELIVERY_GETLOGISTICINFO,
      params: { iCorprationLogisticsId: iLogisticWayId, cLogisticsBillNo },
      // A failure is kept quiet, since the rest of the return can be read without the live row.
      error: () => {},
    });
    this.asked = asked;
    const reply = await asked;
    // Another `load` may have begun during the wait; only the answer to the latest request may be
    // shown.
    if (asked !== this.asked) return;
    this.tracking = reply && (reply.data ?? {});
    this.changed();
  }

  view(saleReturn: SaleReturn): TemplateResult {
    const { tracking } = this;
    const { iLogisticWayId, oCorpLogistics } = saleReturn;
    const carrier = oCorpLogistics?.cFullName ?? '';
    const facts: [label: string, value: string | undefined][] = [
      [t('物流公司：'), carrier],
      [t('物流单号：'), saleReturn.cLogisticsBillNo],
      [t('司机姓名：'), saleReturn.cLogisticsUserName],
      [t('司机电话：'), saleReturn.cLogisticsUserPhone],
      [t('车牌号码：'), saleReturn.cLogisticsCarNum],
    ];
    // The spread makes a copy, as `sort` would reorder the stored tracking. Times are compared as
    // text, newest first; without entries `latest` is undefined.
    const [latest] = [...(tracking?.data ?? [])].sort((one, other) => other.time.localeCompare(one.time));
    const live = () =>
      infoRow(
        html`${t('实时物流')} <span class="order-aside">${carrier}</span>`,
        [latest && `【${latest.time}】${latest.context}`],
        () => void open(trackingPage(saleReturn)),
      );
    return html`
      ${when(iLogisticWayId, () =>
        infoRow(
          t('物流信息'),
          facts.map(([label, value]) => value && label + value),
        ),
      )}
      ${when(tracking, live)}`;
  }
}
