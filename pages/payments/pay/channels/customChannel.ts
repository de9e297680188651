import { settings } from '../../../../app/settings';
import { combine } from '../../../../app/utils';
import { frameReDirect, frames } from '../../../../services/device/frames';
import { texts, toast } from '../../../../services/ui';
import { isLastWord, type OnlinePayment, requestPayment } from './onlinePayment';

const t = texts('pages', 'customChannel');

/** The supplier's own provider: its page opens over the screen and leads back from there. */
export async function payAtCustomChannel(payment: OnlinePayment): Promise<void> {
  const returnUrl = combine(settings.serviceUrl, 'pages/mobilePaySuccess.html');
  const reply = await requestPayment<{ success: boolean; content: string } | null>(payment, { returnUrl });
  if (!reply?.data) return;
  const { success, content } = reply.data;
  if (!success) {
    toast(content, 'error');
    return;
  }
  payment.awaitPayment();
  frames({ url: content, title: t('自定义支付'), isAnswer: isLastWord, data: {} }, frameReDirect);
}
