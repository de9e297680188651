import { store } from '../store';

const KEY = 'accountList';

/** The login names used on this device, the newest last. */
export const rememberedNames = (): string[] => (store.get(KEY) ?? '').split('|').filter(Boolean);

const keep = (names: string[]) => store.set(KEY, names.join('|'));

export function rememberName(name: string): void {
  const names = rememberedNames();
  if (!names.includes(name)) keep([...names, name]);
}

export function forgetName(name: string): void {
  keep(rememberedNames().filter((item) => item !== name));
}
