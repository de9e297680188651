import { shell } from '../../app/host';
import type { PaymentChannel, ShellFailure } from '../../records/nativeShell';
import { confirm, texts, toast } from '../ui';

const t = texts('services', 'payment');

type App = PaymentChannel['id'];

/** What the providers' codes mean. */
const reasons = (): Record<App, Record<string, string>> => ({
  alipay: {
    62000: t('客户端未安装支付通道依赖的服务'),
    62001: t('用户取消支付操作'),
    62002: t('此设备不支持支付'),
    62003: t('数据格式错误'),
    62004: t('支付账号状态错误'),
    62005: t('订单信息错误'),
    62006: t('支付操作内部错误'),
    62007: t('支付服务器错误'),
    62008: t('网络问题引起的错误'),
    62009: t('网络问题引起的错误'),
  },
  wxpay: {
    '-1': t('一般错误'),
    '-2': t('用户取消'),
    '-3': t('发送失败'),
    '-4': t('认证被否决'),
    '-5': t('不支持错误'),
  },
});

async function channelOf(app: App): Promise<PaymentChannel | undefined> {
  try {
    return (await shell()?.payment.channels())?.find(({ id }) => id === app);
  } catch (failure) {
    toast(t('获取支付通道失败：{0}', (failure as ShellFailure).message), 'error');
    return undefined;
  }
}

/** How the providers say that the user has turned away. */
const CANCELLED: Record<App, string> = { alipay: '62001', wxpay: '-2' };

export const canPayWith = async (app: App): Promise<boolean> => !!(await channelOf(app))?.ready;

async function offerInstall(channel: PaymentChannel): Promise<void> {
  const { id, description } = channel;
  const text =
    id === 'alipay'
      ? t('检测到系统未安装“支付宝快捷支付服务”，无法完成支付操作，是否立即安装？')
      : t('系统未安装“{0}”服务，无法完成支付，是否立即安装？', description);
  if (await confirm(text, { title: description })) channel.install();
}

/**
 * Lets the user pay with an app of his phone. `fetchOrder` gets what the provider has written for it,
 * or nothing. That app may never answer, so nobody waits for it: `paid` or `cancelled` is called if it does.
 */
export async function payWithApp(
  app: App,
  fetchOrder: () => Promise<string | undefined>,
  paid: () => void,
  cancelled: () => void,
): Promise<void> {
  const channel = await channelOf(app);
  if (!channel) {
    toast(t('支付初始化失败'), 'tips');
    return;
  }
  if (!channel.ready) {
    await offerInstall(channel);
    return;
  }
  const order = await fetchOrder();
  const tellReason = ({ code }: ShellFailure) => {
    const reason = reasons()[app][String(code)];
    if (reason) toast(reason, 'error');
    if (String(code) === CANCELLED[app]) cancelled();
  };
  if (order) void channel.pay(order).then(paid, tellReason);
}
