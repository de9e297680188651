import { isAlipayMiniProgram, isWxMiniProgram } from '../../../app/host';
import { option, unitOption } from '../../../app/options';
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { orderingFor, session } from '../../../app/session';
import { settings } from '../../../app/settings';
import { ask, back, currentPage, open } from '../../../app/views';
import { qzFormatDate } from '../../../records/date';
import type { Numeric } from '../../../records/decimal';
import { type PayableDocument, type PaymentDetail, type PayType, payType } from '../../../records/payment';
import { money } from '../../../services/goods/productView';
import { totalBar } from '../../../services/goods/totalBar';
import { chooseBillCustomer } from '../../../services/pickers/chooseClient/chooseBillCustomer';
import { chooseEntry } from '../../../services/pickers/smartSelect/chooseEntry';
import {
  chips,
  choiceField,
  chooseFromWheel,
  closeLayers,
  dateField,
  html,
  loadFailed,
  navbar,
  once,
  shownField,
  skeletonRows,
  textField,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { isManager } from '../../checkout/conditions';
import { choosePrepayments } from '../prepayments/choosePrepayments';
import { cardField, chooseCard, defaultCard, fetchPayeeAccounts, fetchPayerAccounts, savedCard } from './bankCards';
import { handOver } from './channels/channels';
import { OnlineChannels } from './OnlineChannels';
import { PayDefines } from './PayDefines';
import {
  fetchFinanceOrgs,
  fetchPayable,
  fetchPayTypes,
  fetchSettlementWays,
  fetchUnits,
  fetchVoucher,
  saveVoucher,
  type Unit,
  usePrepayments,
} from './payRequests';
import { amountDue, offeredTypes, type Purpose, titleOf, typeName, usesPrepaid } from './payRules';
import { type PayForm, payerId, problemOf, type SettlementWay, type Situation, voucherOf } from './payVoucher';
import { marked, proofGrid } from './proofs';
import { watchPayment } from './watchPayment';

const t = texts('pages', 'newpaybill');

/** What an outside page that leads here has settled already. */
interface HandedOver {
  bizId?: Numeric;
  agent?: Numeric;
  amount?: Numeric;
  /** The names of fields that can't be changed. */
  disableFields?: string[];
  data?: { iPayType?: Numeric };
  paymentDefine?: Record<string, unknown>;
}

/** Pays a document, records money that comes from a customer, or changes such a record. */
export class NewPaybillController extends Screen {
  private state: 'loading' | 'open' | 'failed' = 'loading';
  private offered: PayType[] = [];
  private document?: PayableDocument;
  private voucher?: PaymentDetail;
  private units: Unit[] = [];
  private ways: SettlementWay[] = [];
  private form!: PayForm;
  private defines!: PayDefines;
  private channels!: OnlineChannels;
  /** The online payment that was begun last: who begins it anew goes on with the same voucher. */
  private begun?: { content: string; id: number; cPayNo: string };
  /** The voucher whose payment is being waited for. */
  private awaited?: object;

  pageInit() {
    this.defines = new PayDefines(() => this.update());
    this.channels = new OnlineChannels(
      () => this.form.amount,
      () => this.update(),
    );
    this.begun = undefined;
    this.awaited = undefined;
    void this.load();
  }

  private get purpose(): Purpose {
    const { orderNo, cPayNo } = this.page.query;
    return orderNo ? 'document' : cPayNo ? 'voucher' : 'free';
  }

  private get handedOver(): HandedOver {
    return this.page.query.thirdParam ?? {};
  }

  private async load() {
    const { page, purpose } = this;
    const { orderNo, cPayNo, orgId, bizId } = page.query;
    this.state = 'loading';
    this.update();
    const [accepted, document, voucher, units] = await Promise.all([
      fetchPayTypes({ orgId, bizId }),
      purpose === 'document' ? fetchPayable(orderNo) : undefined,
      purpose === 'voucher' ? fetchVoucher(cPayNo) : undefined,
      purpose === 'free' ? fetchUnits() : undefined,
    ]);
    if (page !== this.page) return;
    if (!accepted || !(document ?? voucher ?? units)) {
      this.state = 'failed';
      this.update();
      return;
    }
    this.document = document;
    this.voucher = voucher;
    this.units = units ?? [];
    this.offered = this.typesFor(accepted);
    this.form = this.newForm();
    this.state = 'open';
    this.update();
    this.loadDefines();
    if (this.form.type) void this.chooseType(this.form.type);
  }

  private typesFor(accepted: number[]): PayType[] {
    const rights = session.corpUser ? session.corpAutData : session.autData;
    return offeredTypes({
      accepted,
      isOnlinePossible: !isWxMiniProgram() && !isAlipayMiniProgram() && settings.runtime.env !== 'q9x',
      purpose: this.purpose,
      mayUseBalance: typeof rights === 'object' && !!rights?.agentReturnPayShow,
      isDelivery: !!this.page.query.isDelivery,
    });
  }

  private newForm(): PayForm {
    const { document, voucher, handedOver, offered } = this;
    const { agent, amount, bizId } = this.page.query;
    const unit = this.usualUnit();
    const wished = Number(handedOver.data?.iPayType ?? voucher?.iPayType ?? payType.offline) as PayType;
    const dayOf = (date?: string) => qzFormatDate(date, 'yyyy-MM-dd') ?? '';
    return {
      type: offered.find((type) => type === wished),
      amount: document ? amountDue(document) : String(voucher?.iAmount ?? handedOver.amount ?? amount ?? ''),
      payer: document?.oAgent ??
        voucher?.oAgent ?? {
          ...agent,
          ...(handedOver.agent && { id: handedOver.agent }),
          bizId: unit?.id ?? bizId ?? agent?.bizId,
        },
      unit,
      voucherType: voucher?.cVoucherType ?? 'NORMAL',
      payDate: dayOf(voucher?.dPayFinishDate),
      receiptDate: dayOf(voucher?.dReceiptDate),
      payerCard: savedCard(voucher?.iAgentFinanId, voucher?.oAgentFinancial),
      payeeCard: savedCard(voucher?.iCorpFinanId, voucher?.oCorpFinancial),
      remark: voucher?.remark ?? '',
      proofs: marked(voucher?.lsPaymentAttachments ?? []),
    };
  }

  /** Who gets money that is paid ahead, until the user chooses somebody else. */
  private usualUnit(): Unit | undefined {
    const { relations, currentRelationId } = session.context ?? {};
    const relation = option('ORDERSHOWWAY') ? undefined : relations?.find(({ id }) => id === currentRelationId);
    const wished = [this.handedOver.bizId, this.page.query.bizId, relation?.bizId];
    const found = wished.map((bizId) => this.units.find(({ id }) => String(id) === String(bizId)));
    return found.find(Boolean) ?? this.units[0];
  }

  private get situation(): Situation {
    const { document, voucher, purpose } = this;
    const { context, corpUser, isAgentOrder, iAgentId, insteadAgent } = session;
    const unit = this.units.find(({ id }) => id === this.form.unit?.id);
    return {
      purpose,
      orderNo: this.page.query.orderNo,
      document,
      voucher,
      isManager: isManager(),
      customerId: corpUser ? (isAgentOrder ? iAgentId : undefined) : context?.agentId,
      bizId: context?.bizId,
      showsUnits: !!context?.isMultBiz && !corpUser,
      showsOrgs: !!context?.isShowOrgs && (purpose !== 'free' || unit?.bizType === 1),
      needsProof: !!unitOption(isManager() ? insteadAgent?.bizId : context?.bizId, 'PAYMENTACCESSORYEXIST'),
    };
  }

  private set(values: Partial<PayForm>) {
    Object.assign(this.form, values);
    this.update();
  }

  private loadDefines() {
    if (!this.form.payer.bizId) return;
    void this.defines.load(this.voucher?.oPaymentDefine ?? {}, this.handedOver.paymentDefine);
  }

  private async chooseType(type: PayType) {
    const isAnother = type !== this.form.type;
    this.channels.leave();
    this.set({ type, ...(isAnother && { prepaid: undefined }) });
    if (type === payType.online) this.loadChannels();
    else if (type === payType.offline) await this.loadOffline();
    else await this.choosePrepaid(type);
  }

  private loadChannels() {
    const { document, voucher, form, purpose } = this;
    const known = document ?? voucher;
    void this.channels.load({
      bizId: known?.bizId ?? form.payer.bizId,
      orgId: known?.settlementOrgId ?? form.financeOrg?.id,
      isGuarantee: purpose === 'document',
    });
  }

  private async loadOffline() {
    const { form, voucher } = this;
    if (!voucher && !form.payerCard && !form.payeeCard) void this.loadUsualCards();
    if (this.ways.length === 0) this.ways = await fetchSettlementWays();
    const stored = this.ways.find(({ id }) => String(id) === String(voucher?.iSettlementId));
    form.settlementWay ??= stored ?? this.ways[0];
    this.update();
  }

  private payerAccounts = async () => {
    const id = payerId(this.form, this.situation);
    return id ? fetchPayerAccounts(id, session.corpUser ? undefined : session.userId) : [];
  };

  private payeeAccounts = () => {
    const currency = option('ORDERSHOWWAY') ? undefined : session.context?.currency?.id;
    return fetchPayeeAccounts(this.form.payer.bizId, this.document?.settlementOrgId, currency);
  };

  private async loadUsualCards() {
    const { form } = this;
    const [payers, payees] = await Promise.all([this.payerAccounts(), this.payeeAccounts()]);
    form.payerCard = defaultCard(payers) ?? form.payerCard;
    form.payeeCard = defaultCard(payees) ?? form.payeeCard;
    this.update();
  }

  private choosePayerCard = once(async () => {
    if (!payerId(this.form, this.situation)) {
      toast(t('请先选择客户!'), 'tips');
      return;
    }
    const [accounts, rights] = await Promise.all([
      this.payerAccounts(),
      rest.getJSON<{ cantmaintance?: boolean } | null>({ url: router.HTTP_AGENT_GETAGENTEVNINFO }),
    ]);
    if (!accounts) return;
    const mayAdd = !session.corpUser && rights?.data?.cantmaintance === false && settings.runtime.env !== 'q9x';
    const add = async () => {
      await ask('pages/bankNew.html');
      await this.loadUsualCards();
    };
    const chosen = this.form.payerCard;
    const card = await chooseCard({ label: t('汇款'), accounts, chosen, ...(mayAdd && { add }) });
    if (card) this.set({ payerCard: card });
  });

  private choosePayeeCard = once(async () => {
    const accounts = await this.payeeAccounts();
    const card = accounts && (await chooseCard({ label: t('收款'), accounts, chosen: this.form.payeeCard }));
    if (card) this.set({ payeeCard: card });
  });

  private choosePrepaid = once(async (type: PayType) => {
    const prepaid = await choosePrepayments({
      agentId: payerId(this.form, this.situation),
      orderNo: this.page.query.orderNo,
      salePrice: amountDue(this.document!),
      isMove: type === payType.transfer,
    });
    if (prepaid) this.set({ prepaid });
  });

  private chooseCustomer = once(async () => {
    const customer = await chooseBillCustomer();
    if (!customer) return;
    this.set({ payer: customer, payerCard: undefined });
    this.loadDefines();
    if (this.form.type) void this.chooseType(this.form.type);
  });

  private chooseUnit = once(async () => {
    const chosen = await chooseEntry<Unit>({
      pageTitle: t('选择收款方'),
      serverUrl: router.HTTP_ORGINAZATION_GETLIST,
      fieldName: 'name',
      selectValue: this.form.unit?.id,
    });
    if (!chosen) return;
    const unit = chosen._data;
    const payer = { ...this.form.payer, bizId: unit.id };
    this.set({ unit, payer, payeeCard: undefined, salesOrg: undefined, financeOrg: undefined });
    this.loadDefines();
    if (this.form.type) void this.chooseType(this.form.type);
  });

  private chooseSalesOrg = once(async () => {
    const chosen = await chooseEntry({
      pageTitle: t('选择销售组织'),
      serverUrl: format(router.HTTP_ORGINAZATION_GETORGINAZATION, 2),
      fieldName: 'name',
      selectValue: this.form.salesOrg?.id,
    });
    if (!chosen) return;
    this.set({ salesOrg: { id: chosen.value, name: chosen.name }, financeOrg: undefined });
    const [first] = (await fetchFinanceOrgs(chosen.value)) ?? [];
    if (first && this.form.salesOrg?.id === chosen.value) this.set({ financeOrg: first });
  });

  private chooseFinanceOrg = once(async () => {
    const { salesOrg, financeOrg } = this.form;
    if (!salesOrg) {
      toast(t('请选择销售组织'), 'tips');
      return;
    }
    const chosen = await chooseEntry({
      pageTitle: t('选择财务组织'),
      serverUrl: format(router.HTTP_ORGINAZATION_GENEXTSETTLEMENTLIST, salesOrg.id),
      fieldName: 'name',
      selectValue: financeOrg?.id,
    });
    if (chosen) this.set({ financeOrg: { id: chosen.value, name: chosen.name } });
  });

  private async chooseWay() {
    const items = this.ways.map((way) => ({ value: way, text: way.name }));
    const settlementWay = await chooseFromWheel({ title: t('结算方式'), items, value: this.form.settlementWay });
    if (settlementWay) this.set({ settlementWay });
  }

  private submit = once(async () => {
    const { form, situation, page } = this;
    if (!form.type) return;
    Object.assign(form, { defines: this.defines.result(), channel: this.channels.chosen });
    const problem = problemOf(form, situation);
    if (problem) {
      toast(problem, 'tips');
      return;
    }
    if (form.type === payType.online) {
      await this.payOnline();
      return;
    }
    const isTaken = usesPrepaid(form.type)
      ? await usePrepayments(
          form.type,
          page.query.orderNo,
          form.prepaid!,
          session.corpUser ? payerId(form, situation) : undefined,
        )
      : await saveVoucher(voucherOf(form, situation));
    if (!isTaken || currentPage() !== page) return;
    toast(t('付款成功'), 'success');
    await back();
  });

  private async payOnline() {
    const { form, situation, page } = this;
    const { channel } = form;
    if (!channel) {
      toast(t('请在系统中设置有效的支付方式'), 'tips');
      return;
    }
    const voucher = voucherOf(form, situation);
    const number = situation.voucher ?? (await this.numberOf(voucher));
    if (!number || currentPage() !== page) return;
    const { id, cPayNo } = number;
    await handOver({
      voucher: { ...voucher, id, cPayNo },
      channel,
      awaitPayment: () => void this.awaitPayment(cPayNo),
    });
  }

  /** Saves a new voucher, unless the same payment has been begun before. */
  private async numberOf(voucher: object) {
    const content = JSON.stringify(voucher);
    if (this.begun?.content === content) return this.begun;
    const number = await saveVoucher(voucher);
    this.begun = number && { content, ...number };
    return number;
  }

  private async awaitPayment(cPayNo: string) {
    const { page } = this;
    const payment = {};
    this.awaited = payment;
    this.update();
    const isPaid = await watchPayment(cPayNo, () => currentPage() === page && this.awaited === payment);
    if (this.awaited !== payment) return;
    this.awaited = undefined;
    if (!isPaid) {
      this.update();
      return;
    }
    closeLayers();
    const detail = `pages/orderStatus-pay.html?cPayNo=${encodeURIComponent(cPayNo)}`;
    if (!(await open(detail, {}, { replace: true }))) await back();
    toast(t('支付成功'), 'success');
  }

  view() {
    const content = () => {
      if (this.state === 'failed') return loadFailed(() => void this.load());
      return this.state === 'open' ? this.paying() : skeletonRows();
    };
    return html`
      ${navbar({ title: titleOf(this.purpose, session.isAgentOrder), note: orderingFor() })}
      <div class="page-content">${content()}</div>
      ${when(this.state === 'open', () => this.bar())}`;
  }

  private bar() {
    const { type, amount, prepaid } = this.form;
    return totalBar({
      label: t('付款：'),
      amount: (usesPrepaid(type) ? prepaid?.total : (this.channels.total ?? amount)) || 0,
      note: this.awaited && t('正在等待支付结果…'),
      button: { text: t('提交'), tapped: () => void this.submit(), disabled: !type },
    });
  }

  private paying() {
    const { type } = this.form;
    const isVoucher = type === payType.online || type === payType.offline;
    return html`
      ${this.subject()}
      <section class="card">
        ${when(!usesPrepaid(type), () => this.amount())}
        <div class="field pay-types">
          <span class="field-label">${t('支付方式')}</span>
          ${chips({
            items: this.offered.map((value) => ({ value, text: typeName(value) })),
            isOn: (value) => value === type,
            tapped: (value) => void this.chooseType(value),
          })}
        </div>
        ${when(usesPrepaid(type), () => this.prepaid(type!))}
      </section>
      ${when(type === payType.online, () => this.channels.view())}
      ${when(isVoucher, () => this.details(type === payType.offline))}
      ${when(type === payType.offline, () =>
        proofGrid(this.form.proofs, (edit) => this.set({ proofs: edit(this.form.proofs) })),
      )}
      ${when(type === payType.online, () => this.channels.costView())}`;
  }

  /** What is paid, by whom and to whom. */
  private subject() {
    const { document, voucher, form, situation } = this;
    const { showsUnits, showsOrgs } = situation;
    const known = document ?? voucher;
    const shown = (label: string, value?: string) => when(value, () => shownField({ label, value: value! }));
    const payer = () =>
      voucher
        ? shown(t('客户名称'), form.payer.cName)
        : choiceField({
            label: t('客户名称'),
            value: form.payer.cName ?? '',
            placeholder: t('请选择客户名称'),
            choose: this.chooseCustomer,
          });
    const payee = () => html`
      ${when(showsUnits, () => shown(t('收款方'), known!.bizName))}
      ${when(showsOrgs, () => html`${shown(t('财务组织'), known!.settlementOrgName)}${shown(t('销售组织'), known!.salesOrgName)}`)}`;
    const isEmpty = !document && !isManager() && !showsUnits && !showsOrgs;
    return when(
      !isEmpty,
      () => html`
        <section class="card">
          ${when(document, () => this.amounts(document!))} ${when(isManager() && !document, payer)}
          ${known ? payee() : this.payeeFields()}
        </section>`,
    );
  }

  private amounts({
    fPayMoney,
    paidMoney,
    unConfirmMoney,
    isPresale,
    depositPayment,
    balancePayment,
  }: PayableDocument) {
    const row = (label: string, amount: Numeric = 0, note = '') => shownField({ label, value: money(amount) + note });
    const unconfirmed = Number(unConfirmMoney) ? t('({0}元未确认)', money(unConfirmMoney)) : '';
    return html`
      ${row(t('金额'), fPayMoney)}${row(t('已付金额'), paidMoney, unconfirmed)}
      ${when(isPresale, () => html`${row(t('定金待支付'), depositPayment)}${row(t('尾款待支付'), balancePayment)}`)}`;
  }

  private payeeFields() {
    const { unit, salesOrg, financeOrg } = this.form;
    const { showsUnits, showsOrgs } = this.situation;
    const field = (name: string, label: string, value: string | undefined, choose: () => void) =>
      choiceField({ name, label, value: value ?? '', choose, readOnly: this.isSettled(name) });
    return html`
      ${when(showsUnits, () => field('bizId', t('收款方'), unit?.name, this.chooseUnit))}
      ${when(showsOrgs, () => field('salesOrgId', t('销售组织'), salesOrg?.name, this.chooseSalesOrg))}
      ${when(showsOrgs, () => field('settlementOrgId', t('财务组织'), financeOrg?.name, this.chooseFinanceOrg))}`;
  }

  /** The page that led here lets nobody change it. */
  private isSettled(name: string): boolean {
    return !!this.handedOver.disableFields?.includes(name);
  }

  private amount() {
    const decimals = option('ORDERSHOWWAY') ? 2 : (session.context?.currency?.moneyDigit ?? 2);
    return html`
      <div class="pay-amount">
        ${textField({
          label: t('支付金额'),
          name: 'iAmount',
          value: this.form.amount,
          placeholder: '0',
          keyboard: 'decimal',
          decimals,
          readOnly: this.handedOver.amount !== undefined || this.isSettled('iAmount'),
          changed: (amount) => {
            this.set({ amount });
            void this.channels.showCost();
          },
        })}
      </div>`;
  }

  private prepaid(type: PayType) {
    const { prepaid } = this.form;
    const value = prepaid ? t('{0}张支付单，共{1}', prepaid.paymentVerifies.length, money(prepaid.total)) : '';
    return choiceField({ label: t('支付单'), value, choose: () => void this.choosePrepaid(type) });
  }

  private details(isOffline: boolean) {
    const { remark } = this.form;
    return html`
      <section class="card">
        ${when(isOffline, () => this.offline())} ${this.defines.view()}
        ${textField({
          label: t('备注'),
          name: 'remark',
          value: remark,
          placeholder: t('限制255字以内'),
          long: true,
          maxLength: 255,
          tooLong: t('最多只能输入255个字'),
          readOnly: this.isSettled('remark'),
          changed: (text) => this.set({ remark: text }),
        })}
      </section>`;
  }

  private offline() {
    const { voucherType, payDate, receiptDate, settlementWay, payerCard, payeeCard } = this.form;
    const names = { NORMAL: t('普通'), QICHU: t('期初') };
    const types = () => html`
      <div class="field pay-types">
        <span class="field-label">${t('类型')}</span>
        ${chips({
          items: (['NORMAL', 'QICHU'] as const).map((value) => ({ value, text: names[value] })),
          isOn: (value) => value === voucherType,
          tapped: (value) => this.set({ voucherType: value }),
        })}
      </div>`;
    const date = (name: string, label: string, value: string, changed: (day: string) => void) =>
      dateField({ name, label, value, changed, readOnly: this.isSettled(name) });
    return html`
      ${isManager() ? types() : shownField({ label: t('类型'), value: names[voucherType] })}
      ${date('dPayFinishDate', t('支付时间'), payDate, (day) => this.set({ payDate: day }))}
      ${when(isManager(), () =>
        date('dReceiptDate', t('到账时间'), receiptDate, (day) => this.set({ receiptDate: day })),
      )}
      ${choiceField({ label: t('结算方式'), value: settlementWay?.name ?? '', choose: () => void this.chooseWay() })}
      ${cardField(t('汇款'), payerCard, this.choosePayerCard)} ${cardField(t('收款'), payeeCard, this.choosePayeeCard)}`;
  }
}
publish({ NewPaybillController });
