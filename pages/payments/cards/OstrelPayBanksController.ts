import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import { Screen } from '../../../app/Screen';
import { ask, leave } from '../../../app/views';
import type { SignedCard } from '../../../records/signedCard';
import { bankLogo, logoAddress } from '../../../services/pickers/smartSelect/bankLogo';
import {
  askCode,
  bottomButton,
  busy,
  empty,
  html,
  icon,
  maskMobile,
  navbar,
  oneAtATime,
  PagedList,
  pagedContent,
  pickCell,
  showError,
  texts,
  toast,
} from '../../../services/ui';
import { note, remember } from '../pay/begunPayments';
import { isPaid } from '../pay/watchPayment';

const t = texts('pages', 'ostrelPayBanks');

const CHINA = '86';

/** Banks whose logos lie with the client's own pictures go first. */
const isOutside = ({ bankEntity }: SignedCard): boolean =>
  !bankEntity?.phoneImage || /^https?:/.test(bankEntity.phoneImage);

/** Pays a voucher with one of the cards that the user has signed up. */
export class OstrelPayBanksController extends Screen {
  private chosen?: SignedCard;
  /** Counts the requests: only the last one changes what is chosen. */
  private latest = 0;
  private list = new PagedList<SignedCard>(
    () => this.load(),
    () => this.update(),
  );

  pageInit() {
    this.chosen = undefined;
    void this.list.restart();
  }

  private async load() {
    const url = router.HTTP_PAYMENT_QUICKPAYBANKLIST;
    this.latest += 1;
    const request = this.latest;
    const reply = await rest.getJSON<SignedCard[] | null>({ url, isAwaited: true, error: showError });
    if (!reply || request !== this.latest) return undefined;
    const cards = reply.data ?? [];
    this.chosen = cards.find(({ id }) => id === this.chosen?.id) ?? cards[0];
    const rows = [...cards.filter((card) => !isOutside(card)), ...cards.filter(isOutside)];
    return { rows, total: rows.length };
  }

  private readonly add = oneAtATime(async () => {
    const { payNo, corpCyberBankId } = this.page.query;
    const isSigned = await ask(`pages/ostrelPayAuth.html?${new URLSearchParams({ payNo, corpCyberBankId })}`);
    if (isSigned) this.chosen = undefined;
    await this.list.refresh();
  });

  private async sendCode({ phone }: SignedCard): Promise<boolean> {
    const url = format(router.HTTP_PAYMENT_SENDVERIFYMESSAGE, phone, 'quickpay', CHINA);
    return (await rest.postData({ url, error: showError }))?.code === 200;
  }

  private async payWith({ bankEntity, ...card }: SignedCard, captcha: string): Promise<boolean> {
    const { payNo, corpCyberBankId, subject } = this.page.query;
    // The answer to an earlier code may have got lost.
    const wasPaid = await busy(isPaid(payNo));
    if (wasPaid !== false) return !!wasPaid;
    remember(subject, payNo);
    const reply = await busy(
      rest.getJSON<{ isSuccess: boolean; errMsg?: string } | null>({
        url: router.HTTP_PAYMENT_PAYORDERPROXY,
        params: { ...card, captcha, isNeedValid: true, accountId: card.id, payNo, corpCyberBankId },
        isAwaited: true,
        error: showError,
      }),
    );
    if (!reply?.data) return false;
    const { isSuccess, errMsg } = reply.data;
    if (!isSuccess) toast(t('支付失败:{0}', errMsg ?? ''), 'error');
    return isSuccess;
  }

  private readonly pay = oneAtATime(async () => {
    const { page, chosen } = this;
    if (!chosen) {
      toast(t('请选择要支付的银行卡'), 'tips');
      return;
    }
    const code = await askCode({
      title: t('短信验证'),
      label: t('手机号码'),
      value: maskMobile(chosen.phone),
      hint: t('请输入短信验证码'),
      send: () => this.sendCode(chosen),
      check: (code) => this.payWith(chosen, code),
    });
    if (!code) return;
    note(page.query.payNo, { isTold: true });
    toast(t('支付成功'), 'success');
    await leave(page);
  });

  view() {
    const add = html`<button class="navbar-link" @click=${this.add}>${t('新增')}</button>`;
    return html`
      ${navbar({ title: t('选择支付银行卡'), right: add })}
      ${pagedContent({
        list: this.list,
        rows: (cards) => html`<section class="card">${cards.map((card) => this.row(card))}</section>`,
        empty: empty({ icon: icon('credit-card'), text: t('还没有签约的银行卡') }),
        end: '',
      })}
      ${bottomButton(t('去支付'), this.pay)}`;
  }

  private row(card: SignedCard) {
    const picture = bankLogo(logoAddress(card.bankEntity?.phoneImage));
    const note = html`${card.cardNo}<br />${card.phone}`;
    return pickCell({ key: card.id, name: card.bankName, note, picture, chosen: card === this.chosen }, () => {
      this.chosen = card;
      this.update();
    });
  }
}
publish({ OstrelPayBanksController });
