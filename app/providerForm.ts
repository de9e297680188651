import type { Envelope } from '../records/envelope';
import { texts } from '../services/ui/texts';
import { outsideAddress } from './device';
import { parseJson } from './utils';

const t = texts('app', 'providerForm');

interface FormOptions {
  address: string;
  fields: [name: string, value: string][];
  method?: string;
  charset?: string;
}

/** Leaves this page with a form. Answers false when it would lead to no web address. */
export function sendForm({ address, fields, method = 'post', charset = '' }: FormOptions): boolean {
  const action = outsideAddress(address);
  if (!action) return false;
  const form = Object.assign(document.createElement('form'), { action, method, acceptCharset: charset, hidden: true });
  form.append(...fields.map(([name, value]) => Object.assign(document.createElement('input'), { name, value })));
  document.body.append(form);
  // A field may be called "submit".
  HTMLFormElement.prototype.submit.call(form);
  return true;
}

/** Sends a provider's form, made anew of its fields: nothing else of his markup gets into the page. */
export function sendMarkup(markup: string): boolean {
  const form = new DOMParser().parseFromString(markup, 'text/html').querySelector('form');
  if (!form) return false;
  const said = (name: string) => Element.prototype.getAttribute.call(form, name) ?? undefined;
  const fields = [...new FormData(form)].map(([name, value]): [string, string] => [name, String(value)]);
  return sendForm({
    address: said('action') ?? '',
    fields,
    method: said('method') ?? 'get',
    charset: said('accept-charset'),
  });
}

/** Gets a provider's form from the server and leaves with it. Answers with the reason when that can't be done. */
export async function passOn(address: string): Promise<string | undefined> {
  const response = await fetch(address).catch(() => undefined);
  if (!response?.ok) return t('订单异常,请重试! 状态码:{0}', response?.status ?? 0);
  const reply = parseJson(await response.text()) as Envelope<string> | undefined;
  if (reply && reply.code !== 200 && reply.message) return reply.message;
  const isSent = reply?.code === 200 && sendMarkup(String(reply.data));
  return isSent ? undefined : t('支付渠道暂时无法打开，请稍后重试!');
}
