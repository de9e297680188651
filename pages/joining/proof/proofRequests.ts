import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import type { Proof } from '../../../services/business/accountProofs';
import { showError } from '../../../services/ui';

/** A number or an e-mail address that a user shows to be his. */
export interface Address {
  kind: Proof;
  value: string;
  countryCode?: string;
}

/** Answers why the server refuses: with nothing when it has done what it was asked, with "" when no answer came. */
export async function submit(url: string, params: object): Promise<string | undefined> {
  let problem = '';
  const reply = await rest.postData({
    url,
    params,
    showPreloader: true,
    error: ({ message = '' }) => {
      problem = message;
    },
  });
  return reply ? undefined : problem;
}

const withCountry = (path: string, { countryCode }: Address) =>
  countryCode ? `${path}&countryCode=${encodeURIComponent(countryCode)}` : path;

/** Has a check code sent, and answers whether it is on its way. */
export async function sendCheckCode(url: string, captcha: string, refused: () => void): Promise<boolean> {
  const reply = await rest.postData({
    url,
    params: { data: captcha },
    error: (reply) => {
      showError(reply);
      refused();
    },
  });
  return reply !== undefined;
}

/** The same to an address that the user shows to be his. */
export const sendProofCode = (address: Address, captcha: string, refused: () => void): Promise<boolean> =>
  sendCheckCode(withCountry(format(router.HTTP_AGENT_SENDVALIDCODE, address.value), address), captcha, refused);

/** Shows that an address is the user's, by the code that was sent there. The server then keeps it. */
export async function proveAddress(address: Address, code: string, refused?: () => void): Promise<boolean> {
  const path = format(router.HTTP_AGENT_CHECKMSGVALICODE, address.kind, address.value);
  const reply = await rest.postData({
    url: withCountry(path, address),
    params: { data: code },
    showPreloader: true,
    error: (reply) => {
      showError(reply);
      refused?.();
    },
  });
  return reply !== undefined;
}
