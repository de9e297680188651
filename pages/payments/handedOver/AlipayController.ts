import { outsideAddress } from '../../../app/device';
import { passOn } from '../../../app/providerForm';
import { texts } from '../../../services/ui/texts';

const t = texts('pages', 'alipay');

const PARAMETER = 'payurl=';

/** The pay address stands unencoded at the end of ours. It may only lead to the server that this page came from. */
function payAddress(): string | undefined {
  const [, ...parts] = location.href.split(PARAMETER);
  const address = outsideAddress(parts.join(PARAMETER));
  return address && new URL(address).origin === location.origin ? address : undefined;
}

/** Opened in a browser or a popup: the user goes on to the provider with the form that the server has for him. */
async function handOver(): Promise<void> {
  const address = payAddress();
  const problem = address ? await passOn(address) : t('支付链接无效，请重新发起支付!');
  if (problem) alert(problem);
}

void handOver();
