/*
 * Draws the row that says how a delivery travels: company, waybill number, driver and car. load
 * asks the server only where the environment is q9x and calls changed once the reply is in, so
 * that the owner can draw again. From then on view reads the live answer instead of the delivery's
 * own fields; without one it works from the delivery alone.
 */
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { settings } from '../../../app/settings';
import { open } from '../../../app/views';
import type { Delivery } from '../../../records/delivery';
import type { Logistics } from '../../../records/logistics';
import { infoRow } from '../../../services/documents/orderParts';
import { isTracked, trackingPage } from '../../../services/documents/trackingPage';
import { html, showError, type TemplateResult, texts } from '../../../services/ui';

const t = texts('pages', 'deliveryLogistics');

interface LiveLogistics extends Logistics {
  /** When the goods were taken. */
  tackTime?: string;
}

/** How a delivery travels. In one environment the carrier is asked, and the way can be followed. */
export class DeliveryLogistics {
  private live?: LiveLogistics;

  constructor(private readonly changed: () => void) {}

  async load(cDeliveryNo: string): Promise<void> {
    if (settings.runtime.env !== 'q9x') return;
    const reply = await rest.postData<LiveLogistics | null>({
      url: router.HTTP_DELIVERY_GETLOGISTICSBYDELIVERYNO,
      params: { delivery: { cDeliveryNo } },
      isRead: true,
      quiet: true,
      error: showError,
    });
    // No reply and an answer of null both end as undefined, which sends view back to the
    // delivery's own fields. changed is called in either case.
    this.live = reply?.data ?? undefined;
    this.changed();
  }

  view(delivery: Delivery): TemplateResult {
    const { live } = this;
    const { iLogisticWayId, oCorpLogistics, cLogisticsBillNo, ...car } = live ?? delivery;
    const rows: [label: string, value: string | undefined][] = [
      [t('物流公司：'), live || iLogisticWayId ? oCorpLogistics?.cFullName : undefined],
      [t('物流单号：'), cLogisticsBillNo],
      [t('司机姓名：'), car.cLogisticsUserName],
      [t('司机电话：'), car.cLogisticsUserPhone],
      [t('车牌号码：'), car.cLogisticsCarNum],
    ];
    return infoRow(
      t('物流信息'),
      // Once the carrier has answered, labels without a value show, too.
      rows.map(([label, value]) => (live ? html`${label}${value}` : label + (value ?? ''))),
      live && isTracked(live) ? () => void open(trackingPage(live, live.tackTime)) : undefined,
    );
  }
}
