import { frames } from '../../../../services/device/frames';
import { texts, toast } from '../../../../services/ui';
import { forgetPlace, rememberPlace } from '../../returned/wayBack';
import { isLastWord, type OnlinePayment, requestPayment } from './onlinePayment';

const t = texts('pages', 'norvale');

const IN_A_PAGE = 1;

export async function payAtNorvale(payment: OnlinePayment): Promise<void> {
  const reply = await requestPayment<{ showType: number; content: string } | null>(payment);
  if (reply?.data?.showType !== IN_A_PAGE) return;
  const options = {
    url: reply.data.content,
    title: t('Norvale支付'),
    addParams: false,
    isAnswer: isLastWord,
    data: {},
    onClose: forgetPlace,
  };
  const frame = frames(options, (answer) => {
    if (answer?._redirect !== '') return;
    payment.cancelled();
    toast(t('支付失败'), 'tips');
  });
  // The provider's page may take the client's place.
  if (frame) rememberPlace();
  payment.awaitPayment();
}
