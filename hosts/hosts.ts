import { imitateAgent } from './agent';
import { createPhone } from './phone';
import { createShell } from './shell';
import { pay } from './wallet';
import { createWechat } from './wechat';

/**
 * What a phone provides, imitated as far as a browser can. `?host=app`, `weixin` or `qel` chooses
 * where the client believes itself to be, `pos` a terminal that takes cards and prints; `&os=ios` makes the phone an iPhone.
 */
const query = new URLSearchParams(location.search);
const os = query.get('os') === 'ios' ? 'iOS' : 'Android';
const host = query.get('host');

if (host === 'app' || host === 'pos' || host === 'weixin' || host === 'qel') {
  imitateAgent(os, host === 'pos' ? 'app' : host);
  const phone = createPhone(os);
  if (host === 'app' || host === 'pos') window.nativeShell = createShell(phone, host === 'pos');
  else if (host === 'weixin') {
    window.wx = createWechat(phone);
    window.WeixinJSBridge = {
      invoke: (_operation, order, answered) =>
        void pay(phone, order.package).then(
          () => answered({ err_msg: 'get_brand_wcpay_request:ok' }),
          () => answered({ err_msg: 'get_brand_wcpay_request:cancel' }),
        ),
    };
  }
}
