/*
 * Edits the carrier, the waybill number and the driver's details of a shipment, and has two ways
 * to finish. With save=0 in the query the entries go back to the opener unchecked; otherwise they
 * are checked, posted with the whole document and copied into the opener's object. Each entry
 * passes through set(), which replaces the written object, records it as unsaved and redraws.
 */
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { type Page, Screen } from '../../../app/Screen';
import { back, leave } from '../../../app/views';
import type { Logistics } from '../../../records/logistics';
import { chooseEntry } from '../../../services/pickers/smartSelect/chooseEntry';
import { UnsavedForm } from '../../../services/screens/UnsavedForm';
import {
  choiceField,
  html,
  navbar,
  oneAtATime,
  showError,
  showProblem,
  textField,
  texts,
  toast,
} from '../../../services/ui';

const t = texts('pages', 'addLogisticsInfo');

/** What the user enters. */
interface Written extends Omit<Logistics, 'oCorpLogistics'> {
  /**
   * Kept beside the id because the screen shows the name, and because the opener's document gets
   * it as the carrier's full name after saving.
   */
  iLogisticWayName: string;
}

/** The document whose goods travel. */
interface Travelling extends Logistics {
  cLogisticWayName?: string;
  cSaleReturnNo?: string;
  cDeliveryNo?: string;
  cOrderNo?: string;
}

type TextName = 'cLogisticsBillNo' | 'cLogisticsUserName' | 'cLogisticsUserPhone' | 'cLogisticsCarNum';

/** With whom goods travel, written into a document or handed back to the form that has asked for it. */
export class AddLogisticsInfoController extends Screen {
  /**
   * Replaced as a whole by set() and not changed in place, so a reference taken at the start of a
   * save keeps the state of that moment.
   */
  private written!: Written;
  private readonly unsaved = new UnsavedForm<Written>();
  /** The user has tried to save: what is missing shows. */
  private checked = false;

  pageInit({ query }: Page) {
    // An opener may pass no document, and the form then starts empty.
    const document: Travelling = query.orderDetail ?? {};
    const { cLogisticsBillNo, cLogisticsUserName, cLogisticsUserPhone, cLogisticsCarNum } = document;
    const { cSaleReturnNo, cDeliveryNo, cOrderNo } = document;
    this.checked = false;
    // Entries kept from an earlier visit to the same document come before what the document says.
    // The three numbers together tell the documents apart. The name falls back with || so that an
    // empty full name gives way to cLogisticWayName, while the id uses ?? and gives way just when
    // it is null or undefined.
    this.written = this.unsaved.open([cSaleReturnNo, cDeliveryNo, cOrderNo]) ?? {
      iLogisticWayId: document.iLogisticWayId ?? document.oCorpLogistics?.id,
      iLogisticWayName: document.oCorpLogistics?.cFullName || document.cLogisticWayName || '',
      cLogisticsBillNo: cLogisticsBillNo ?? '',
      cLogisticsUserName: cLogisticsUserName ?? '',
      cLogisticsUserPhone: cLogisticsUserPhone ?? '',
      cLogisticsCarNum: cLogisticsCarNum ?? '',
    };
  }

  beforeRemove(page: Page) {
    // Another page's removal must not close the store while this form is still in use.
    if (page === this.page) this.unsaved.close();
  }

  private set(values: Partial<Written>) {
    this.written = { ...this.written, ...values };
    this.unsaved.typed(this.written);
    this.update();
  }

  private readonly chooseCarrier = oneAtATime(async () => {
    const carrier = await chooseEntry({
      pageTitle: t('选择物流'),
      serverUrl: format(router.HTTP_BASE_GETCORPRATIONLOGISTICSLIST, Number.parseInt(this.page.query.bizId, 10) || ''),
      fieldName: 'fullName',
      selectValue: this.written.iLogisticWayId ?? undefined,
    });
    // Closing the picker without a choice keeps the former carrier. The id and the name are set
    // together so that they can't drift apart.
    if (carrier) this.set({ iLogisticWayId: Number(carrier.value), iLogisticWayName: carrier.name });
  });

  private readonly save = oneAtATime(async () => {
    // Both are taken before any wait, so the document sent and the copy made for the opener hold
    // the same entries.
    const { written, page } = this;
    const { save, type, orderDetail = {} } = page.query;
    // No check and no request here, as the asking form decides what it requires and receives the
    // entries as they are.
    if (save === '0') {
      await back({ logistics: written });
      return;
    }
    if (!written.iLogisticWayId || !written.cLogisticsUserPhone) {
      // Set before the redraw, since the required fields show what is missing once checked is
      // true.
      this.checked = true;
      this.update();
      // One message at a time, with the carrier first. If both carrier and phone are missing, the
      // user is asked for the carrier, and for the phone at the next attempt.
      showProblem(written.iLogisticWayId ? t('请输入手机号') : t('请选择物流公司'), page.container);
    } else if (await this.send(type, { ...orderDetail, ...written })) {
      // The opener goes on with its own copy of the document.
      Object.assign(orderDetail, written, { oCorpLogistics: { cFullName: written.iLogisticWayName } });
      toast(t('提交成功'), 'success');
      await leave(page);
    }
  });

  private send(type: string, document: object) {
    // Both requests carry the same document and differ in the address and in the key that wraps
    // it. Any type other than 'saleReturn' is treated as a delivery.
    const request =
      type === 'saleReturn'
        ? { url: router.HTTP_SALERETURN_MODIFYLOGISTICS, params: { saleReturn: document } }
        : { url: router.HTTP_DELIVERY_MODIFYLOGISTICS, params: { delivery: document } };
    // On failure the error is shown and no success follows: save() then neither touches the
    // opener's document nor leaves the page.
    return rest.postData({ ...request, showPreloader: true, error: showError });
  }

  view() {
    const { written, checked } = this;
    // The form that has asked for it says itself what it needs.
    const required = this.page.query.save !== '0';
    // The options come after the defaults and may override them, as the driver's name does with
    // its keyboard. The value and the change handler come last, so a field stays bound to the
    // entry it is named after.
    const field = (name: TextName, label: string, options: Partial<Parameters<typeof textField>[0]> = {}) =>
      textField({
        label,
        name,
        placeholder: t('请输入'),
        keyboard: 'code',
        ...options,
        value: written[name]!,
        changed: (text) => this.set({ [name]: text }),
      });
    return html`
      ${navbar({
        title: t('填写物流信息'),
        right: html`<button class="navbar-link" @click=${this.save}>${t('保存')}</button>`,
      })}
      <div class="page-content">
        <section class="card">
          ${choiceField({
            label: t('物流公司'),
            value: written.iLogisticWayName,
            required,
            isChecked: checked,
            choose: this.chooseCarrier,
          })}
          ${field('cLogisticsBillNo', t('物流单号'))}
          ${field('cLogisticsUserName', t('司机姓名'), { keyboard: 'text' })}
          ${field('cLogisticsUserPhone', t('司机电话'), {
            keyboard: 'tel',
            required,
            isChecked: checked,
          })}
          ${field('cLogisticsCarNum', t('车牌号码'), { placeholder: t('请输入车牌号码') })}
        </section>
      </div>`;
  }
}
publish({ AddLogisticsInfoController });
