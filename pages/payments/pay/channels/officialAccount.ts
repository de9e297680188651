import { getUrl } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { session } from '../../../../app/session';
import { settings } from '../../../../app/settings';
import type { CyberBank } from '../../../../records/cyberBank';
import { goTo, type OnlinePayment } from './onlinePayment';

/**
 * WeChat names the payer to the server, which leads him on to pay. The server finds the login and the payment in the
 * address that WeChat returns to.
 */
export function payAtOfficialAccount(
  payment: OnlinePayment,
  { id, corpAccount }: Pick<CyberBank, 'id' | 'corpAccount'> = payment.channel,
  more: Record<string, string> = {},
): void {
  const { voucher, channel } = payment;
  const { iAmount, remark, cPayNo, cOrderNo, iAgentId } = voucher;
  const returnAddress = getUrl(router.HTTP_BASE_GETWEIXINACCESSTOKEN, {
    iAmount,
    remark,
    corpCyberBankId: id,
    poundType: channel.cyberbankPADetail?.cType,
    token: session.token,
    payNo: cPayNo,
    cOrderNo,
    iAgentId,
    ...more,
  });
  const query = new URLSearchParams({
    appid: corpAccount ?? '',
    redirect_uri: returnAddress,
    response_type: 'code',
    scope: 'snsapi_base',
    state: '123',
  });
  goTo(payment, `${settings.weixinLogin}?${query}#wechat_redirect`);
}
