import { isWeiXin, shell } from '../../../../app/host';
import type { CyberBank } from '../../../../records/cyberBank';
import { texts } from '../../../../services/ui';
import { payByForm, payWithAlipay } from './alipay';
import * as cmb from './cmb';
import { payAtCustomChannel } from './customChannel';
import { payAtNorvale } from './norvale';
import { payAtOfficialAccount } from './officialAccount';
import type { OnlinePayment } from './onlinePayment';
import * as ostrel from './ostrel';
import { payAtTerminal } from './posTerminal';
import * as unionPay from './unionPay';

const t = texts('pages', 'channels');

interface Channel {
  /** Whether it is offered where the client runs; everywhere when absent. */
  isUsable?: () => boolean;
  /** Elsewhere its user is sent to the app. */
  needsApp?: boolean;
  /** Leads to the provider, from whom the server learns whether the money came. */
  handOver: (payment: OnlinePayment) => void | Promise<void>;
  /** It takes all that is due of a document, no part of it. */
  takesAllDue?: boolean;
  /** The user says from which bank he pays. */
  asksForBank?: boolean;
  /** Its payments get a voucher of their own: a stored transfer would go on waiting beside it. */
  hasOwnVoucher?: boolean;
}

const outsideWeixin = () => !isWeiXin();

/** The version by which the shell of a POS terminal is known. */
const TERMINAL = '0.0.1';

const onTerminal = () => !shell() || shell()!.runtime.version === TERMINAL;

/** Every way to pay online, by the code under which the server offers it. */
const channels: Partial<Record<string, Channel>> = {
  weixingzh: { isUsable: isWeiXin, handOver: (payment) => payAtOfficialAccount(payment) },
  alimobilewebapy: { handOver: payWithAlipay },
  NewAlipayWap: { handOver: payByForm },
  ChinaUmsPub: { isUsable: isWeiXin, handOver: unionPay.payInWeixin },
  ChinaUmsH5ALi: { handOver: unionPay.payOutsideWeixin },
  ChinaUmsApp: { handOver: unionPay.payByCode },
  ChinaUmsWXApp: { handOver: unionPay.payWithWeixinApp, needsApp: true },
  ChinaUmsPos: { isUsable: onTerminal, handOver: payAtTerminal, needsApp: true },
  NorvaleApp: { handOver: payAtNorvale, takesAllDue: true },
  CustomChannelMobile: { handOver: payAtCustomChannel },
  OstrelGatewayMobile: { handOver: ostrel.payAtGateway, asksForBank: true },
  ostrelwap: { handOver: ostrel.payOnPhone },
  OstrelPub: { handOver: ostrel.payInWeixinPage },
  OstrelJsAlipay: { handOver: ostrel.payWithEither },
  OstrelQuickWap: { handOver: ostrel.payWithSignedCard },
  QUICKPAY: { handOver: cmb.payQuickly, hasOwnVoucher: true },
  APP_WECHAT: { isUsable: outsideWeixin, handOver: cmb.payWithWeixinApp, needsApp: true, hasOwnVoucher: true },
  JSAPI_WECHAT: { isUsable: isWeiXin, handOver: cmb.payInWeixinPage, hasOwnVoucher: true },
};

export const channelOf = ({ cyberBank }: Partial<CyberBank>): Channel | undefined => channels[cyberBank?.code ?? ''];

export function isUsable(bank: Partial<CyberBank>, isTransfer: boolean): boolean {
  const channel = channelOf(bank);
  return !!channel && (channel.isUsable?.() ?? true) && !(isTransfer && channel.hasOwnVoucher);
}

/** Why nobody can pay through it here, although it is offered. */
export const channelProblem = (bank?: CyberBank): string | undefined =>
  bank && channelOf(bank)?.needsApp && !shell() ? t('请在App中使用该功能') : undefined;
