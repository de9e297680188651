import { isWeiXin, shell } from '../../../../app/host';
import type { CyberBank } from '../../../../records/cyberBank';
import { payByForm, payWithAlipay } from './alipay';
import * as cmb from './cmb';
import { payAtCustomChannel } from './customChannel';
import { payAtNorvale } from './norvale';
import { payAtOfficialAccount } from './officialAccount';
import type { OnlinePayment } from './onlinePayment';
import * as ostrel from './ostrel';
import { payAtTerminal } from './posTerminal';
import * as unionPay from './unionPay';

interface Channel {
  /** Whether it is offered where the client runs; everywhere when absent. */
  isUsable?: () => boolean;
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
  ChinaUmsWXApp: { handOver: unionPay.payWithWeixinApp },
  ChinaUmsPos: { isUsable: onTerminal, handOver: payAtTerminal },
  NorvaleApp: { handOver: payAtNorvale, takesAllDue: true },
  CustomChannelMobile: { handOver: payAtCustomChannel },
  OstrelGatewayMobile: { handOver: ostrel.payAtGateway, asksForBank: true },
  ostrelwap: { handOver: ostrel.payOnPhone },
  OstrelPub: { handOver: ostrel.payInWeixinPage },
  OstrelJsAlipay: { handOver: ostrel.payWithEither },
  OstrelQuickWap: { handOver: ostrel.payWithSignedCard },
  QUICKPAY: { handOver: cmb.payQuickly, hasOwnVoucher: true },
  APP_WECHAT: { isUsable: outsideWeixin, handOver: cmb.payWithWeixinApp, hasOwnVoucher: true },
  JSAPI_WECHAT: { isUsable: isWeiXin, handOver: cmb.payInWeixinPage, hasOwnVoucher: true },
};

export const channelOf = ({ cyberBank }: Partial<CyberBank>): Channel | undefined => channels[cyberBank?.code ?? ''];

export function isUsable(bank: Partial<CyberBank>, isTransfer: boolean): boolean {
  const channel = channelOf(bank);
  return !!channel && (channel.isUsable?.() ?? true) && !(isTransfer && channel.hasOwnVoucher);
}
