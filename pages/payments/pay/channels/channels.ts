import type { CyberBank } from '../../../../records/cyberBank';
import { payAtCustomChannel } from './customChannel';
import type { OnlinePayment } from './onlinePayment';

interface Channel {
  /** Whether it can be used where the client runs; everywhere when absent. */
  isUsable?: () => boolean;
  /** Leads to the provider. The server learns from him whether the money came. */
  handOver: (payment: OnlinePayment) => Promise<void>;
}

/** Every way to pay online, by the code under which the server offers it. */
const channels: Partial<Record<string, Channel>> = {
  CustomChannelMobile: { handOver: payAtCustomChannel },
};

export const isUsable = ({ cyberBank }: CyberBank): boolean => {
  const channel = channels[cyberBank.code];
  return !!channel && (channel.isUsable?.() ?? true);
};

export const handOver = async (payment: OnlinePayment): Promise<void> =>
  channels[payment.channel.cyberBank.code]?.handOver(payment);
