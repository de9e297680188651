import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { getGUID } from '../../../app/utils';
import { currentPage, leave } from '../../../app/views';
import { qzFormatDate } from '../../../records/date';
import { regs } from '../../../records/patterns';
import type { CardSigning } from '../../../records/signedCard';
import { chooseEntry } from '../../../services/pickers/smartSelect/chooseEntry';
import {
  askCode,
  busy,
  choiceField,
  chooseFromWheel,
  dateField,
  html,
  navbar,
  oneAtATime,
  showError,
  showProblem,
  textField,
  texts,
  toast,
  when,
} from '../../../services/ui';

const t = texts('pages', 'ostrelPayAuth');

type Kinds = { value: string; text: string }[];

const idKinds = (): Kinds => [
  { value: '01', text: t('身份证') },
  { value: '02', text: t('军官证') },
  { value: '03', text: t('护照') },
  { value: '04', text: t('户口簿') },
  { value: '05', text: t('士兵证') },
  { value: '06', text: t('港澳来往内陆通行证') },
  { value: '07', text: t('台湾同胞来往大陆通行证') },
  { value: '08', text: t('临时身份证') },
  { value: '09', text: t('外国人居留证') },
  { value: '10', text: t('警官证') },
  { value: '99', text: t('其他') },
];

const cardKinds = (): Kinds => [
  { value: 'DC', text: t('储蓄卡') },
  { value: 'CC', text: t('信用卡') },
  { value: 'SCC', text: t('准贷记卡') },
  { value: 'PC', text: t('预付费卡') },
];

interface BankInfo {
  name: string;
  cardTypeName: string;
  cardType: string;
  code: string;
}

type Field = Exclude<keyof CardSigning, 'payNo' | 'corpCyberBankId'>;

const ALWAYS: Field[] = ['cardNo', 'cardName', 'idCardType', 'idCard', 'mobile'];
const CREDIT: Field[] = ['cardExpDate', 'cardCvv'];

const DAY = 86_400_000;

/** Signs up a bank card, with which the user then pays by a code. */
export class OstrelPayAuthController extends Screen {
  private values: Partial<Record<Field, string>> = {};
  private isChecked = false;
  private lookingUp = Promise.resolve();

  pageInit() {
    this.values = {};
    this.isChecked = false;
    this.lookingUp = Promise.resolve();
  }

  /** Nothing of a card stays behind. */
  beforeRemove() {
    this.values = {};
  }

  private set(values: Partial<Record<Field, string>>) {
    Object.assign(this.values, values);
    this.update();
  }

  private get isCredit(): boolean {
    return (this.values.cardType || this.values.bankType) === 'CC';
  }

  private get required(): Field[] {
    return this.isCredit ? [...ALWAYS, ...CREDIT] : ALWAYS;
  }

  private readonly leaveField = ({ target }: Event) => {
    const { name } = target as HTMLInputElement;
    if (name === 'cardNo' && this.values.cardNo) this.lookingUp = this.lookUp(this.values.cardNo);
    if (name !== 'mobile' || !this.values.mobile || regs.phone.test(this.values.mobile)) return;
    toast(t('请输入正确的手机号'), 'tips');
    this.set({ mobile: '' });
  };

  /** The first digits of a card tell its bank and its kind. */
  private async lookUp(cardNo: string) {
    const reply = await rest.getJSON<BankInfo | string | null>({
      url: router.HTTP_PAYMENT_GETBANKINFO,
      params: { cardNo },
      error: showError,
    });
    if (reply?.code !== 200 || cardNo !== this.values.cardNo) return;
    if (reply.data && typeof reply.data === 'object') {
      const { name: bankName, cardTypeName: bankType, cardType, code: bankCode } = reply.data;
      this.set({ bankName, bankType, cardType, bankCode });
      return;
    }
    this.set({ bankName: '', bankType: '', cardType: '', bankCode: '' });
    toast(t('请输入正确的卡号'), 'tips');
  }

  private readonly chooseBank = oneAtATime(async () => {
    const bank = await chooseEntry({
      pageTitle: t('选择银行'),
      serverUrl: router.HTTP_BASE_GETBANKS,
      fieldValue: 'outSysKey',
      fieldName: 'name',
    });
    if (bank) this.set({ bankName: bank.name });
  });

  private kindField(name: 'idCardType' | 'bankType', label: string, items: Kinds) {
    const field = this.field(name, label);
    const choose = async () => {
      const value = await chooseFromWheel({ title: label, items, value: field.value });
      if (value) this.set({ [name]: value });
    };
    // The look-up names the kind of a card in words.
    const value = items.find((kind) => kind.value === field.value)?.text ?? field.value;
    return choiceField({ ...field, value, choose });
  }

  private readonly save = oneAtATime(async () => {
    const { page } = this;
    // The tap itself may have ended the typing of the card's number.
    await busy(this.lookingUp);
    if (page !== currentPage()) return;
    this.isChecked = true;
    this.update();
    if (this.required.some((field) => !this.values[field]?.trim())) {
      showProblem(t('请输入必输项！'), this.page.container);
      return;
    }
    const { cardExpDate, ...values } = this.values;
    const card = {
      ...values,
      ...(this.isCredit && { cardExpDate: qzFormatDate(cardExpDate, 'yy-MM-dd')?.slice(0, 5).replace('-', '') }),
      // A serial is good for one try.
      payNo: getGUID().replace('-', ''),
      corpCyberBankId: Number(this.page.query.corpCyberBankId),
    };
    const reply = await rest.postData<{ presign_seq_no: string } | string | null>({
      url: router.HTTP_PAYMENT_QUICKPAYPRESIGN,
      params: card,
      showPreloader: true,
      error: showError,
    });
    if (!reply) return;
    const { data } = reply;
    if (data && typeof data === 'object') await this.sign(card, data.presign_seq_no);
    else toast(data || t('未返回预签约信息'), 'tips');
  });

  private async sign(card: object, preSign: string) {
    const { page } = this;
    let isSigned = false;
    const check = async (smsCode: string) => {
      const reply = await rest.postData<{ status?: string } | null>({
        url: router.HTTP_PAYMENT_QUICKPAYSIGN,
        params: { ...card, preSign, smsCode },
        showPreloader: true,
        error: showError,
      });
      isSigned = reply?.data?.status === 'S';
      if (reply && !isSigned) toast(t('授权失败'), 'error');
      return !!reply;
    };
    await askCode({
      title: t('Ostrel支付授权'),
      label: t('预签约流水号：'),
      value: preSign,
      hint: t('请输入短信验证码'),
      check,
    });
    if (!isSigned) return;
    toast(t('授权成功'), 'success');
    await leave(page, { isSigned: true });
  }

  private field(name: Field, label: string) {
    const value = this.values[name] ?? '';
    const required = this.required.includes(name);
    return {
      name,
      label,
      value,
      required,
      isChecked: this.isChecked,
      changed: (text: string) => this.set({ [name]: text }),
    };
  }

  view() {
    const save = html`<button class="navbar-link" @click=${this.save}>${t('保存')}</button>`;
    return html`
      ${navbar({ title: t('Ostrel支付授权'), right: save })}
      <div class="page-content"><section class="card" @change=${this.leaveField}>${this.fields()}</section></div>`;
  }

  private fields() {
    const yesterday = qzFormatDate(new Date(Date.now() - DAY), 'yyyy-MM-dd');
    return html`
      ${textField({ ...this.field('cardNo', t('银行卡号')), keyboard: 'integer' })}
      ${choiceField({ ...this.field('bankName', t('所属银行')), choose: this.chooseBank })}
      ${this.kindField('bankType', t('卡片类型'), cardKinds())}
      ${textField(this.field('cardName', t('户名')))}
      ${this.kindField('idCardType', t('证件类型'), idKinds())}
      ${textField({ ...this.field('idCard', t('证件编号')), keyboard: 'code' })}
      ${textField({ ...this.field('mobile', t('签约手机号')), keyboard: 'integer', maxLength: 11 })}
      ${when(
        this.isCredit,
        () => html`
          ${dateField({ ...this.field('cardExpDate', t('卡有效期')), from: yesterday })}
          ${textField({ ...this.field('cardCvv', t('卡片CVV码')), keyboard: 'integer', maxLength: 4 })}`,
      )}`;
  }
}
publish({ OstrelPayAuthController });
