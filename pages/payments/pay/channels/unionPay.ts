/*
 * Four ways to start the same kind of payment. They first get a text from the server through
 * `request` and stop when none comes; what that text is depends on the way: an address to open,
 * the content of a code, or JSON that holds an order. Two of them then look at where the page
 * runs, since one needs WeChat and the other must be outside it.
 */
import { isWeiXin, shell } from '../../../../app/host';
import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { parseJson } from '../../../../app/utils';
import { waitHere } from '../../../../app/views';
import { regs } from '../../../../records/patterns';
import { texts, toast } from '../../../../services/ui';
import { rememberPlace } from '../../returned/wayBack';
import { showCode } from './codePicture';
import { goTo, type OnlinePayment, payInApp, payInFrame, requestPayment } from './onlinePayment';

const t = texts('pages', 'unionPay');

/**
 * A failed request and an answer with null both come out as undefined, so callers need only one
 * check.
 */
const request = async (payment: OnlinePayment): Promise<string | undefined> =>
  (await requestPayment<string | null>(payment, { isApp: !!shell() }))?.data ?? undefined;

export async function payInWeixin(payment: OnlinePayment): Promise<void> {
  const address = await request(payment);
  if (!address) return;
  if (isWeiXin()) {
    rememberPlace();
    goTo(payment, address);
  } else toast(t('请在微信环境中使用'), 'tips');
}

export async function payOutsideWeixin(payment: OnlinePayment): Promise<void> {
  const address = await request(payment);
  if (!address) return;
  if (isWeiXin()) toast(t('请在非微信环境中使用'), 'tips');
  else if (shell()) {
    payment.awaitPayment();
    shell()!.runtime.openURL(address);
  } else payInFrame(payment, { url: address, title: t('银联商务') });
}

/** Somebody scans a code and pays with the app that he likes. */
export async function payByCode(payment: OnlinePayment): Promise<void> {
  const text = await request(payment);
  if (!text) return;
  // The picture is asked for only when the text is an address.
  if (!regs.url.test(text)) {
    toast(t('生成支付二维码失败！'), 'tips');
    return;
  }
  const fail = () => toast(t('生成二维码失败！'), 'tips');
  // The random `_t` makes each request differ, so that a cached answer to an earlier one isn't
  // used.
  const params = { text, _t: Math.random() };
  const reply = await waitHere(
    rest.getJSON<string | null>({ url: router.HTTP_DEFINES_GETQRCODE, params, isAwaited: true, error: fail }),
  );
  if (!reply?.data) return;
  showCode(t('扫码支付'), reply.data, payment.leave);
  payment.awaitPayment();
}

export async function payWithWeixinApp(payment: OnlinePayment): Promise<void> {
  const fetchOrder = async () => {
    const order = parseJson(await request(payment))?.appPayRequest as Record<string, string> | undefined;
    if (!order) return undefined;
    // `package` is a reserved word and can't name a variable, hence `kind`; the next line gives it
    // back its name.
    const { appid, prepayid, timestamp, sign, noncestr, package: kind, partnerid } = order;
    return JSON.stringify({ appid, prepayid, timestamp, sign, noncestr, package: kind, partnerid });
  };
  await payInApp(payment, 'wxpay', fetchOrder);
}
