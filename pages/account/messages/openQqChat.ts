import { isAndroid, shell } from '../../../app/host';
import { settings } from '../../../app/settings';

/** Opens a chat with this number: in the phone's QQ, or in a browser on its web page. */
export function openQqChat(number: string): void {
  const uin = encodeURIComponent(number);
  const { page, webSource } = settings.qqChat;
  const chat = `im/chat?chat_type=wpa&uin=${uin}&version=1&src_type=web`;
  if (!shell()) window.open(`${page}/msgrd?v=3&uin=${uin}&site=qq&menu=yes`, '_blank', 'noopener');
  else shell()!.runtime.openURL(isAndroid() ? `mqqwpa://${chat}&web_src=${webSource}` : `mqq://${chat}`);
}
