/*
 * Proves that a phone number or email address belongs to the asker and records it on his account.
 * A solved picture captcha comes first, then a code is sent to the address, and redeeming that
 * code stores the address as valid.
 */
import { router } from '../../app/router';
import { type Endpoint, post, refuse } from '../endpoints';
import { checkCaptcha } from './captchas';
import { redeemCode, sendCode } from './codes';

interface Typed {
  data: string;
}

export const seed = () => ({});

export const endpoints: Endpoint[] = [
  post<Typed>(router.HTTP_AGENT_SENDVALIDCODE, (call, address) => {
    checkCaptcha(call, 'verifyuser', call.body.data);
    sendCode(call.world, address);
  }),

  // Whoever proves that an address is his has it from then on.
  post<Typed>(router.HTTP_AGENT_CHECKMSGVALICODE, ({ world, asker, query, body }, kind, address) => {
    // Checked before the code is redeemed, so a wrong kind does not touch it.
    if (kind !== 'phone' && kind !== 'email') throw refuse('无效的数据', 996);
    redeemCode(world, address, body.data);
    const { user } = asker.account;
    if (kind === 'email') Object.assign(user, { email: address, emailValid: true });
    else
      Object.assign(user, { mobile: address, mobileValid: true, countryCode: query.countryCode ?? user.countryCode });
  }),
];
