import { imitateAgent } from './agent';
import { createPhone } from './phone';
import { createQel } from './qel';
import { createShell } from './shell';
import { createWechat } from './wechat';

/**
 * What a phone provides, imitated as far as a browser can. `?host=app`, `weixin` or `qel` chooses
 * where the client believes itself to be; `&os=ios` makes the phone an iPhone.
 */
const query = new URLSearchParams(location.search);
const os = query.get('os') === 'ios' ? 'iOS' : 'Android';
const host = query.get('host');

if (host === 'app' || host === 'weixin' || host === 'qel') {
  imitateAgent(os, host);
  const phone = createPhone(os);
  if (host === 'app') window.nativeShell = createShell(phone);
  else if (host === 'weixin') window.wx = createWechat(phone);
  else window.HvQelBridge = createQel(phone);
}
