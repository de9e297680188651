import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import type { CyberBank } from '../../../../records/cyberBank';
import type { Envelope } from '../../../../records/envelope';
import type { PaymentVoucher } from '../../../../records/payment';
import { busy, showError } from '../../../../services/ui';

/** A voucher that has its number and is to be paid through a channel. */
export interface OnlinePayment {
  voucher: Partial<PaymentVoucher> & Pick<PaymentVoucher, 'id' | 'cPayNo'>;
  channel: CyberBank;
  /** Asks the server from now on until the voucher is paid, then shows it. */
  awaitPayment: () => void;
}

/** Asks the server for what the provider needs for this payment. */
export function requestPayment<Data>(
  { voucher, channel }: OnlinePayment,
  more: Record<string, unknown> = {},
): Promise<Envelope<Data> | undefined> {
  const { oPaymentDefine, ...fields } = voucher;
  return busy(
    rest.getJSON<Data>({
      url: channel.reqServer === 'archive' ? router.HTTP_PAYMENT_PAYORDERPROXY : router.HTTP_BASE_NEWONLINEPAY,
      params: {
        ...fields,
        payNo: voucher.cPayNo,
        oPaymentDefine: oPaymentDefine && JSON.stringify(oPaymentDefine),
        poundType: channel.cyberbankPADetail?.cType,
        ...more,
      },
      isAwaited: true,
      error: showError,
    }),
  );
}
