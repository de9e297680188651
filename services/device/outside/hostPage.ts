import { shell } from '../../../app/host';
import type { NativeShell } from '../../../records/nativeShell';
import { html, icon, type TemplateResult } from '../../ui/html';
import { texts } from '../../ui/texts';

const t = texts('services', 'hostPage');

/** The shell around this page, which may come a moment later. */
export const shellReady = (): Promise<NativeShell> =>
  new Promise((resolve) => {
    const native = shell();
    if (native) resolve(native);
    else document.addEventListener('plusready', () => resolve(shell()!), { once: true });
  });

/** The way back to the client. */
export const leaveButton = (style: string, leave: () => void): TemplateResult => html`
  <button class=${style} aria-label=${t('返回')} @click=${leave}>${icon('chevron-left')}</button>`;

const PAYMENTS = ['alimobilewebapy', 'ostrelwap'];

/** Leaves once the payment page within this one says that it is paid; the client below tells the user. */
export async function watchPayment(
  activeType: unknown,
  readStatus: () => Promise<string | undefined>,
  { own }: NativeShell['views'],
  leave: () => void,
): Promise<void> {
  if (!PAYMENTS.includes(String(activeType))) return;
  while ((await readStatus().catch(() => undefined)) !== 'paySuccess') {
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
  own.opener?.call('showPaid');
  leave();
}
