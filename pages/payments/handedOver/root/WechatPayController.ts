import type { WechatOrder } from '../../../../records/chatApps';
import { texts } from '../../../../services/ui/texts';
import { payInPage } from '../../../../services/weixin/payInPage';

const t = texts('pages', 'wechatPay');

/** The server leads here to pay inside WeChat. Afterwards the client begins anew. */
async function pay(): Promise<void> {
  const tell = (text: string) => {
    document.getElementById('state')!.textContent = text;
  };
  if (!location.search) {
    tell(t('参数异常'));
    return;
  }
  // "+" stands for itself here.
  const query = new URLSearchParams(location.search.replaceAll('+', '%2B'));
  if ((await payInPage(Object.fromEntries(query) as unknown as WechatOrder)) !== 'ok') tell(t('支付失败!正在返回...'));
  // Who steps back isn't asked to pay again.
  location.replace('/');
}

void pay();
