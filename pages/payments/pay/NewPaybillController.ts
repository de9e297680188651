import { isAlipayMiniProgram, isWxMiniProgram } from '../../../app/host';
import { publish } from '../../../app/pageLoader';
import { unlessRefused } from '../../../app/rest';
import { type Page, Screen } from '../../../app/Screen';
import { isStaff, orderingFor, ownRights, session } from '../../../app/session';
import { settings } from '../../../app/settings';
import { currentPage, leave, replaceWith, waitHere } from '../../../app/views';
import { type PaymentDetail, type PayType, payType } from '../../../records/payment';
import { fetchSellers } from '../../../services/business/sellers';
import { documentPage } from '../../../services/documents/documentPages';
import { StoredDocument } from '../../../services/documents/StoredDocument';
import { storedKinds } from '../../../services/documents/storedKinds';
import { UnsavedDocument } from '../../../services/documents/UnsavedDocument';
import { currencyInUse, inCurrencyOf, money } from '../../../services/goods/productView';
import { totalBar } from '../../../services/goods/totalBar';
import {
  chipsField,
  choiceField,
  closeLayers,
  confirm,
  html,
  ignoreSecondTap,
  loadFailed,
  navbar,
  oneAtATime,
  skeletonRows,
  textField,
  texts,
  toast,
  when,
} from '../../../services/ui';
import { choosePrepayments } from '../prepayments/choosePrepayments';
import { followUp, forget, note, remember } from './begunPayments';
import { channelOf, channelProblem } from './channels/channels';
import { payAtTerminal, reportCharges } from './channels/posTerminal';
import { OnlineChannels } from './OnlineChannels';
import { Parties } from './Parties';
import { PayDefines } from './PayDefines';
import { Payment, purposeOf } from './Payment';
import { fetchPayable, fetchPayTypes, fetchVoucher, saveVoucher, usePrepayments } from './payRequests';
import { amountDue, earlierPayment, offeredTypes, titleOf, typeName, usesPrepaid } from './payRules';
import { problemOf, voucherOf, type WrittenVoucher } from './payVoucher';
import { proofGrid } from './proofs';
import { Transfer } from './Transfer';
import { hasCome, readVoucher, watchPayment } from './watchPayment';

const t = texts('pages', 'newPaybill');

/** The payments, each by its `key`, of which nobody knows whether the server has taken them: also after a visit. */
const unanswered = new Set<string>();

/** Pays a document, records money that comes from a customer, or changes such a record. */
export class NewPaybillController extends Screen {
  private readonly unsaved = new UnsavedDocument<Payment>();
  /** What the last login has left. */
  private left?: Payment;
  private readonly stored = new StoredDocument(storedKinds.payment);
  private hasFailed = false;
  /** Absent until everything that it depends on is there. */
  private payment?: Payment;
  private parties!: Parties;
  private defines!: PayDefines;
  private transfer!: Transfer;
  private channels!: OnlineChannels;
  /** The server may have taken a payment from this form, whoever paid whom there. */
  private isInDoubt = false;
  /** The online payment whose outcome is still open. */
  private awaited?: object;
  /** A payment that has come is about to take the place of the screen. */
  private isShowing = false;
  /** It is paid, and the screen about to be left. */
  private isClosed = false;

  override update() {
    inCurrencyOf(this.payment?.payee, () => super.update());
  }

  pageInit() {
    this.payment = undefined;
    this.left = this.unsaved.open();
    if (!this.left) this.isInDoubt = false;
    this.awaited = undefined;
    this.isClosed = false;
    void this.load();
  }

  beforeRemove(page: Page) {
    if (page === this.page) this.unsaved.close();
  }

  private async load() {
    const { page } = this;
    const { orderNo, cPayNo, orgId, bizId } = page.query;
    const purpose = purposeOf(page.query);
    this.hasFailed = false;
    this.update();
    const [accepted, document, voucher, units] = await Promise.all([
      fetchPayTypes({ orgId, bizId }),
      purpose === 'document' ? fetchPayable(orderNo) : undefined,
      purpose === 'voucher' ? fetchVoucher(cPayNo, this.stored) : undefined,
      purpose === 'free' ? fetchSellers() : undefined,
    ]);
    if (page !== this.page) return;
    this.hasFailed = !accepted || !(document ?? voucher ?? units);
    if (voucher) this.left = this.unsaved.begin(voucher);
    if (accepted && !this.hasFailed) {
      const update = () => this.update();
      this.begin(
        new Payment({ document: document ?? undefined, voucher, units }, this.typesFor(accepted), page.query, update),
      );
    }
    this.update();
  }

  private typesFor(accepted: number[]): PayType[] {
    const { query } = this.page;
    return offeredTypes({
      accepted,
      isOnlinePossible: !isWxMiniProgram() && !isAlipayMiniProgram() && settings.runtime.env !== 'q9x',
      purpose: purposeOf(query),
      mayUseBalance: !!ownRights().agentReturnPayShow,
      isDelivery: !!query.isDelivery,
    });
  }

  private begin(payment: Payment) {
    const update = () => this.update();
    this.payment = payment;
    const { left } = this;
    const settled = ({ handedOver }: Payment) => JSON.stringify(handedOver);
    if (left && !this.page.query.thirdParam) payment.resume(left);
    // An outside page may ask for another payment than the one that is in doubt.
    else if (left && settled(left) !== settled(payment)) this.isInDoubt = false;
    this.unsaved.typed(payment);
    this.parties = new Parties(payment, () => this.loadChoices());
    this.defines = new PayDefines(payment, update);
    this.transfer = new Transfer(payment);
    this.channels = new OnlineChannels(
      () => payment.form.amount,
      update,
      (channel) => payment.payAll(this.isAllDue(channel)),
    );
    this.loadChoices();
  }

  /** Some channels pay a document as a whole. */
  private isAllDue(channel = this.channels.chosen): boolean {
    const { document } = this.payment!;
    return !!channel && !!channelOf(channel)?.takesAllDue && !!document && Number(amountDue(document)) > 0;
  }

  /** What there is to choose from depends on who pays whom. */
  private loadChoices() {
    const { form } = this.payment!;
    if (form.payer.bizId) void this.defines.load();
    if (form.type) this.chooseType(form.type);
  }

  private chooseType(type: PayType) {
    const payment = this.payment!;
    const { known, form, situation } = payment;
    this.channels.leave();
    payment.payAll(false);
    payment.set({ type, ...(type !== form.type && { prepaid: undefined }) });
    if (type === payType.offline) void this.transfer.load();
    else if (usesPrepaid(type)) void this.choosePrepaid();
    else {
      void this.channels.load({
        bizId: known?.bizId ?? form.payer.bizId,
        orgId: known?.settlementOrgId ?? form.financeOrg?.id,
        isGuarantee: situation.purpose === 'document',
        isTransfer: payment.voucher?.iPayType === payType.offline,
      });
    }
  }

  private choosePrepaid = oneAtATime(async () => {
    const payment = this.payment!;
    const { payerId, document, form } = payment;
    const prepaid = await choosePrepayments({
      agentId: payerId,
      orderNo: this.page.query.orderNo,
      salePrice: amountDue(document!),
      isMove: form.type === payType.transfer,
      bizId: document!.bizId,
    });
    if (prepaid) payment.set({ prepaid });
  });

  private submit = oneAtATime(async () => {
    const { form, situation, payerId, voucher } = this.payment!;
    const { page } = this;
    Object.assign(form, { defines: this.defines.result(), channel: this.channels.chosen });
    const problem = problemOf(form, situation) ?? (voucher ? undefined : channelProblem(form.channel));
    if (problem) {
      toast(problem, 'tips');
      return;
    }
    if (!(await this.clearUpEarlierPayments())) return;
    if (!(await waitHere(this.stored.mayBecome(voucherOf(form, situation))))) return;
    if (form.type === payType.online) {
      await this.payOnline();
      return;
    }
    const isTaken = await this.attempt<unknown>((refused) =>
      usesPrepaid(form.type)
        ? usePrepayments(form.type!, page.query.orderNo, form.prepaid!, isStaff() ? payerId : undefined, refused)
        : saveVoucher(this.defines.withHidden(voucherOf(form, situation)), refused),
    );
    if (!isTaken) return;
    toast(t('付款成功'), 'success');
    await leave(page);
  });

  /**
   * Sends a payment, which may be taken as long as `send` doesn't answer that it is. A refusal says nothing of an earlier
   * one.
   */
  private async attempt<Taken>(send: (refused: () => void) => Promise<Taken>): Promise<Taken> {
    const { isInDoubt, key } = this;
    const wasUnanswered = unanswered.has(key);
    this.isInDoubt = true;
    unanswered.add(key);
    const taken = await send(() => {
      this.isInDoubt = isInDoubt;
      if (!wasUnanswered) unanswered.delete(key);
    });
    if (taken) {
      this.isInDoubt = false;
      unanswered.delete(key);
    }
    return taken;
  }

  /** Who sends the payment, what is paid, and what an outside page has asked for. */
  private get key(): string {
    return JSON.stringify([session.context?.userId, this.subjects[0], this.payment!.handedOver]);
  }

  /**
   * What is paid here. A payment is remembered by the first of its names beyond this visit, since the server may learn
   * of it late. An online payment that is changed pays its document. A transfer counts there already. What an earlier
   * version has kept of money that is paid ahead names only the payer.
   */
  private get subjects(): [string, ...string[]] {
    const { voucher, payerId, form } = this.payment!;
    const { orderNo } = this.page.query;
    if (orderNo) return [String(orderNo)];
    if (!voucher) {
      const payee = form.salesOrg ? [form.salesOrg.id, form.financeOrg?.id] : [form.payer.bizId];
      return [[payerId, ...payee].join('/'), String(payerId)];
    }
    const { iPayType, cOrderNo, cPayNo } = voucher;
    return iPayType === payType.online && cOrderNo ? [cOrderNo, cPayNo] : [cPayNo];
  }

  /** Nobody pays twice because he didn't learn that he, or somebody else, has paid. Answers whether to go on. */
  private async clearUpEarlierPayments(): Promise<boolean> {
    const { document, voucher, form } = this.payment!;
    const charged = await waitHere(reportCharges(this.subjects));
    const isByCard = !!form.channel && channelOf(form.channel)?.handOver === payAtTerminal;
    // A card is charged once for a document, whatever the server says of it. Who pays ahead may do so again.
    if (charged?.openNo && (document || voucher) && isByCard) return false;
    const begun = charged && (await waitHere(followUp(this.subjects)));
    if (!begun) return false;
    this.payment!.hasBegun ||= begun.hasBegun;
    const { toShow, toAskAbout } = earlierPayment({ document, voucher }, charged, begun);
    if (toShow) {
      await this.showPaid(toShow, t('之前的付款已经到账'));
      return false;
    }
    if (document && !(await this.isUntouched())) return false;
    const isTooMuch = !toAskAbout && (await this.exceedsDue());
    if (isTooMuch === undefined) return false;
    if (toAskAbout || isTooMuch) return this.askWhetherToPayAgain(begun.open, toAskAbout);
    // A voucher that is changed stays one, however often it is sent.
    if (document || voucher || !(this.isInDoubt || unanswered.has(this.key))) return true;
    return confirm(t('上次提交没有收到回复，款项可能已经登记。确定要再提交一次吗？'));
  }

  /** An earlier payment may still come: who doesn't pay again waits for it. */
  private async askWhetherToPayAgain(open: string[], earlierNo?: string): Promise<boolean> {
    const isWished = await confirm(
      t('之前的付款可能已经完成，只是尚未到账；之前的付款页面或付款码也仍可付款。确定要再付一次吗？'),
    );
    if (isWished) for (const payNo of open) note(payNo, { isLeft: true });
    else if (earlierNo && !this.isShowing) void this.awaitPayment(earlierNo);
    return isWished;
  }

  /**
   * Whether a stored online payment takes more than is due of its document by now. Nothing when there is no answer, or
   * when it is paid itself.
   */
  private async exceedsDue(): Promise<boolean | undefined> {
    const { voucher, form } = this.payment!;
    const [subject] = this.subjects;
    if (!voucher || subject === voucher.cPayNo || form.type !== payType.online) return false;
    const document = await waitHere(unlessRefused((refused) => fetchPayable(subject, refused), null));
    if (document === undefined) return undefined;
    const isTooMuch = Number(form.amount) > Number(document && amountDue(document));
    return !isTooMuch || (await this.readUnpaid(voucher)) ? isTooMuch : undefined;
  }

  /** What the server has of a voucher by now. One that has been paid meanwhile is shown. */
  private async readUnpaid({ cPayNo }: PaymentDetail): Promise<Partial<PaymentDetail> | undefined> {
    const voucher = await waitHere(readVoucher(cPayNo));
    if (!voucher || !hasCome(voucher)) return voucher === null ? {} : voucher;
    await this.showPaid(cPayNo);
    return undefined;
  }

  private async isUntouched(): Promise<boolean> {
    const document = await waitHere(fetchPayable(this.page.query.orderNo));
    if (document === null) toast(t('单据不存在或已删除'), 'tips');
    if (!document) return false;
    const isUntouched = this.payment!.renew(document);
    if (!isUntouched) {
      // It may be his own last try that has been taken.
      if (this.isInDoubt) this.payment!.set({ amount: amountDue(document) });
      toast(t('待付金额已变化，请核对后重新提交'), 'tips');
      void this.channels.showCost();
    }
    return isUntouched;
  }

  private async payOnline() {
    const { form, situation } = this.payment!;
    const { page } = this;
    const { channel } = form;
    if (!channel) {
      toast(t('请在系统中设置有效的支付方式'), 'tips');
      return;
    }
    const written = voucherOf(form, situation);
    const { voucher } = this.payment!;
    const number = await (voucher ? this.changeAmount(voucher) : this.save(written));
    if (!number || this.isClosed || currentPage() !== page) return;
    // A stored payment has been changed all the same.
    const problem = channelProblem(channel);
    if (problem) {
      toast(problem, 'tips');
      return;
    }
    const [subject] = this.subjects;
    let { cPayNo } = number;
    const begun = () => remember(subject, cPayNo, number.cPayNo);
    await channelOf(channel)?.handOver({
      subject,
      orderNo: (voucher ?? written).cOrderNo,
      // It travels in an address, where null would be a word.
      voucher: { ...written, iSettlementId: written.iSettlementId ?? undefined, id: number.id, cPayNo },
      channel,
      bank: this.channels.banks.chosen,
      keptAs: (no) => {
        cPayNo = no;
      },
      begun,
      cancelled: () => forget(cPayNo),
      awaitPayment: () => {
        begun();
        void this.awaitPayment(cPayNo);
      },
      close: () => {
        note(cPayNo, { isTold: true });
        this.close(page);
      },
      leave: () => void leave(page),
    });
    // Another program comes up over the screen.
    ignoreSecondTap();
  }

  private close(page: Page) {
    if (page !== this.page) return;
    this.isClosed = true;
    this.update();
  }

  /** The provider asks for the amount that stands here. A transfer stays one until he has the money. */
  private async changeAmount(voucher: PaymentDetail) {
    const { form, situation } = this.payment!;
    // Who wanted to make a transfer of it may have got one, though the answer was lost.
    const isSaved = ({ iAmount, iPayType }: Partial<PaymentDetail>) =>
      Number(iAmount) === Number(form.amount) && (!this.isInDoubt || iPayType === voucher.iPayType);
    // One that has been paid meanwhile is shown. Its change would be refused, which leaves the doubt as it is.
    if (this.isInDoubt || isSaved(voucher)) {
      const stored = await this.readUnpaid(voucher);
      if (!stored) return undefined;
      if (isSaved(stored)) return voucher;
    }
    const number = await this.save(voucherOf({ ...form, type: voucher.iPayType }, situation));
    if (number) voucher.iAmount = form.amount;
    return number;
  }

  private save(written: WrittenVoucher) {
    return this.attempt(async (refused) => {
      const saved = await saveVoucher(this.defines.withHidden(written), refused);
      // One that is changed keeps its number.
      const number = saved && (saved.number ?? this.payment!.voucher);
      if (saved && !number) toast(t('获取支付信息异常'), 'error');
      return number;
    });
  }

  private async awaitPayment(cPayNo: string) {
    const { page } = this;
    const payment = {};
    this.awaited = payment;
    this.update();
    const hasCome = await watchPayment(cPayNo, () => currentPage() === page && this.awaited === payment);
    if (this.awaited !== payment) return;
    this.awaited = undefined;
    this.update();
    if (hasCome) await this.showPaid(cPayNo);
  }

  private async showPaid(cPayNo: string, text = t('支付成功')) {
    this.isShowing = true;
    closeLayers();
    await replaceWith(documentPage('payment', cPayNo));
    this.isShowing = false;
    toast(text, 'success');
  }

  view() {
    const { payment } = this;
    const content = () => {
      if (this.hasFailed) return loadFailed(() => void this.load());
      return payment ? this.form(payment) : skeletonRows();
    };
    return html`
      ${navbar({ title: titleOf(purposeOf(this.page.query), session.isAgentOrder), note: orderingFor() })}
      <div class="page-content">${content()}</div>
      ${when(payment, () => this.bar(payment!))}`;
  }

  private bar({ form: { type, amount, prepaid } }: Payment) {
    const toPay = usesPrepaid(type) ? prepaid?.total : (this.channels.total ?? amount);
    const isWaiting =
      (type === payType.online && !this.channels.areKnown) ||
      (type === payType.offline && !this.transfer.areKnown) ||
      (!usesPrepaid(type) && this.defines.areAwaited);
    const disabled = !type || this.isClosed || isWaiting;
    return totalBar({
      label: t('付款：'),
      amount: toPay || 0,
      isEntered: true,
      note: this.awaited && t('正在等待支付结果…'),
      button: { text: t('提交'), tapped: () => void this.submit(), disabled },
    });
  }

  private form(payment: Payment) {
    const { type } = payment.form;
    const isOnline = type === payType.online;
    const isOffline = type === payType.offline;
    return html`
      ${this.parties.view()}
      <section class="card">${usesPrepaid(type) ? '' : this.amount(payment)} ${this.types(payment)}</section>
      ${when(isOnline, () => this.channels.view())}
      ${when(
        isOnline || isOffline,
        () => html`
          <section class="card">
            ${when(isOffline, () => this.transfer.view())} ${this.defines.view()} ${this.remark(payment)}
          </section>`,
      )}
      ${when(isOffline, () => this.proofs(payment))}
      ${when(isOnline, () => this.channels.costView())}`;
  }

  private amount(payment: Payment) {
    return html`
      <div class="pay-amount">
        ${textField({
          label: t('支付金额'),
          name: 'iAmount',
          value: payment.form.amount,
          required: true,
          hint: '0',
          keyboard: 'decimal',
          decimals: currencyInUse()?.moneyDigit ?? 2,
          readOnly: payment.handedOver.amount !== undefined || payment.isSettled('iAmount') || this.isAllDue(),
          changed: (amount) => {
            payment.set({ amount });
            void this.channels.showCost();
          },
        })}
      </div>`;
  }

  private types(payment: Payment) {
    const { offered, form } = payment;
    const { type, prepaid } = form;
    const chosen = prepaid && t('{0}张，共{1}', prepaid.paymentVerifies.length, money(prepaid.total));
    return html`
      ${chipsField({
        label: t('支付方式'),
        items: offered.map((value) => ({ value, text: typeName(value) })),
        value: type,
        readOnly: !!type && payment.isSettled('iPayType'),
        choose: (value) => this.chooseType(value),
      })}
      ${when(usesPrepaid(type), () => choiceField({ label: t('支付单'), value: chosen ?? '', required: true, choose: this.choosePrepaid }))}`;
  }

  private proofs(payment: Payment) {
    const { form, situation } = payment;
    return proofGrid(form.proofs, (edit) => payment.set({ proofs: edit(form.proofs) }), situation.needsProof);
  }

  private remark(payment: Payment) {
    return textField({
      label: t('备注'),
      name: 'remark',
      value: payment.form.remark,
      placeholder: t('限制255字以内'),
      long: true,
      maxLength: 255,
      tooLong: t('最多只能输入255个字'),
      readOnly: payment.isSettled('remark'),
      changed: (remark) => payment.set({ remark }),
    });
  }
}
publish({ NewPaybillController });
