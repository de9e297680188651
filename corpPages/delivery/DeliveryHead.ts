/*
 * Shows the head of a delivery as a foldable card and lets the user change the receiver, the
 * logistics and the tenant's own fields. Each of these rows opens an editor elsewhere, waits for
 * its answer and writes it through the delivery editor's edit(). An answer that is missing leaves
 * the draft as it was. The card keeps no copy of the delivery: view() reads the document afresh,
 * and its only own state is whether it is folded.
 */
import { session } from '../../app/session';
import { ask } from '../../app/views';
import { headerValues } from '../../pages/orders/delivery/deliveryTexts';
import { archive, type OrderDefinitions } from '../../records/defines';
import type { Delivery } from '../../records/delivery';
import type { Logistics } from '../../records/logistics';
import { infoRow, moreRow } from '../../services/documents/orderParts';
import { editAddress } from '../../services/pickers/addressEdit/editAddress';
import { editDefines } from '../../services/pickers/useDefines/editDefines';
import { html, oneAtATime, type TemplateResult, texts, when } from '../../services/ui';
import { READER, takeHeaderValues } from './deliveryDefines';
import type { DeliveryEditor } from './deliveryDraft';

const t = texts('corpPages', 'deliveryHead');

/** For whom a delivery is, who receives it and how it travels. */
export class DeliveryHead {
  private isFolded = false;

  constructor(
    private readonly editor: DeliveryEditor,
    private readonly definitions: OrderDefinitions,
    private readonly update: () => void,
  ) {}

  private readonly changeReceiver = oneAtATime(async () => {
    const { cReceiver, cReceiveMobile, cReceiveAddress, cReceiveZipCode } = this.editor.document.delivery;
    const address = await editAddress({ cReceiver, cReceiveMobile, cReceiveAddress, cReceiveZipCode });
    if (!address) return;
    // The four fields are copied by name, so nothing else that the answer may hold gets into the
    // delivery.
    this.editor.edit(({ delivery }) => {
      delivery.cReceiver = address.cReceiver;
      delivery.cReceiveMobile = address.cReceiveMobile;
      delivery.cReceiveAddress = address.cReceiveAddress;
      delivery.cReceiveZipCode = address.cReceiveZipCode;
    });
  });

  private readonly changeLogistics = oneAtATime(async () => {
    const { delivery } = this.editor.document;
    // A delivery without a bizId sends an empty parameter; otherwise the word "undefined" would
    // stand in the address.
    const answer = await ask<{ logistics?: Logistics & { iLogisticWayName: string } }>(
      `pages/addLogisticsInfo.html?type=delivery&save=0&bizId=${delivery.bizId ?? ''}`,
      { orderDetail: delivery },
    );
    if (!answer?.logistics) return;
    // The name is taken out of the answer because the delivery keeps it elsewhere: a way with id 7
    // and name X becomes oCorpLogistics { id: 7, cFullName: X }, which the logistics row reads. A
    // null id turns into undefined.
    const { iLogisticWayName, ...logistics } = answer.logistics;
    const oCorpLogistics = { id: logistics.iLogisticWayId ?? undefined, cFullName: iLogisticWayName };
    // This delivery is the one of the draft that edit() hands over, not the one read before the
    // wait, which may be outdated by now.
    this.editor.edit(({ delivery }) => Object.assign(delivery, logistics, { oCorpLogistics }));
  });

  private readonly editFields = oneAtATime(async () => {
    const { delivery } = this.editor.document;
    const answer = await editDefines({
      archiveType: archive.deliveryHeader,
      bizId: delivery.bizId,
      order: delivery,
      type: 'delivery',
      useDefines: delivery.oDeliveryDefine ?? {},
    });
    // An answer marked isOutUrl is left aside, like none at all: its useDefine isn't taken over.
    if (answer && !answer.isOutUrl) this.editor.edit((draft) => takeHeaderValues(draft.delivery, answer.useDefine));
  });

  view(): TemplateResult {
    const { isFolded } = this;
    const { delivery } = this.editor.document;
    // Sets the opposite of what was drawn, so two taps on the same drawing lead to the same state.
    const toggle = () => {
      this.isFolded = !isFolded;
      this.update();
    };
    // Until the delivery has a number of its own, the order's number heads the card and the
    // organisations stay away. Folding hides receiver, logistics and own fields, but not the first
    // row or the organisations.
    return html`
      <section class="card">
        ${infoRow(delivery.cDeliveryNo || delivery.cOrderNo, [
          t('订单日期：{0}', delivery.dSystemDate ?? ''),
          t('客户名称：{0}', delivery.oAgent?.cName ?? ''),
          t('联系人：{0}', delivery.cReceiveContacter ?? ''),
          t('联系电话：{0}', delivery.cReceiveContacterPhone ?? ''),
        ])}
        ${when(session.context?.isShowOrgs && delivery.cDeliveryNo, () => this.organisations(delivery))}
        ${when(!isFolded, () => [this.receiver(delivery), this.logistics(delivery), this.fields(delivery)])}
        ${moreRow(!isFolded, toggle)}
      </section>`;
  }

  private organisations({ salesOrgName, settlementOrgName, stockOrgName }: Delivery) {
    return infoRow(t('组织信息'), [
      t('销售组织：{0}', salesOrgName ?? ''),
      t('财务组织：{0}', settlementOrgName ?? ''),
      t('库存组织：{0}', stockOrgName ?? ''),
    ]);
  }

  private receiver({ cReceiver, cReceiveMobile, cReceiveAddress, cReceiveZipCode }: Delivery) {
    const title = html`<b>${cReceiver}</b> <span class="order-aside">${cReceiveMobile}</span>`;
    // Both parts need their fallback: two nulls added together would give 0 and not an empty text.
    return infoRow(title, [(cReceiveAddress ?? '') + (cReceiveZipCode ?? '')], this.changeReceiver);
  }

  private logistics({ oCorpLogistics, ...way }: Delivery) {
    const company = oCorpLogistics?.cFullName;
    const known = [
      t('物流单号：{0}', way.cLogisticsBillNo ?? ''),
      t('司机姓名：{0}', way.cLogisticsUserName ?? ''),
      t('联系电话：{0}', way.cLogisticsUserPhone ?? ''),
      t('车牌号：{0}', way.cLogisticsCarNum ?? ''),
    ];
    const prompt = html`<span class="cell-note">${t('请输入物流信息')}</span>`;
    // An empty company name counts as none, hence || here: the prompt stands in its place and the
    // row can still be tapped.
    return infoRow(company || prompt, known, this.changeLogistics);
  }

  private fields(delivery: Delivery) {
    const values = headerValues(delivery, this.definitions, READER);
    // Without values the whole row is left out, and with it the tap that opens the editor for
    // them.
    return when(values.length > 0, () =>
      infoRow(
        t('其他'),
        values.map(({ name, value }) => `${name}：${value}`),
        this.editFields,
      ),
    );
  }
}
