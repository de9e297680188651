import { isAndroid, shell } from '../../app/host';

const PLUGIN = ['JavaToJs', 'HardwareInterface'] as const;

/** Gives the client, and who else runs in the shell, a way to the hardware of a POS terminal. */
export function plusReady(): void {
  const native = shell();
  if (!native || !isAndroid()) return;
  const { register, run, runSync } = native.plugins;
  native.JavaToJs = {
    HardwareInterface: (a1, a2, a3, a4, ok, fail) => run(...PLUGIN, [register(ok, fail), a1, a2, a3, a4]),
    HardwareInterfaceArrayArgu: (values, ok, fail) => run(...PLUGIN, [register(ok, fail), values]),
    HardwareInterfaceSync: (a1, a2, a3, a4) => runSync(...PLUGIN, [a1, a2, a3, a4]),
    HardwareInterfaceSyncArrayArgu: (values) => runSync(...PLUGIN, [values]),
    HardwareInterfacePay: (provider, kind, order, ok, fail) =>
      run(...PLUGIN, [provider, kind, register(ok, fail), JSON.stringify(order)]),
  };
}

/** What the terminal says of its printer, as fields with commas between them. Some say nothing. */
export const getMactPrintPid = () =>
  (shell()?.JavaToJs?.HardwareInterfaceSync('', 'density') || undefined) as string | undefined;
