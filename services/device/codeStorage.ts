import type { NativeShell } from '../../records/nativeShell';
import type { ScanCode } from '../../records/scanCode';

export const CODE_LIST = 'codeList';

/** A code typed by hand, on its way to the list. */
export const TYPED_CODE = 'inputCode';

/** The codes in a stored text; none when it is damaged. */
export function codesIn(text: string | null | undefined): ScanCode[] {
  try {
    const codes = JSON.parse(text || '[]');
    return Array.isArray(codes) ? codes : [];
  } catch {
    return [];
  }
}

/** The codes that were scanned on this phone, by whomever, as its shell keeps them. */
export const codesInShell = ({ storage }: NativeShell): ScanCode[] => codesIn(storage.getItem(CODE_LIST));

export const keepInShell = ({ storage }: NativeShell, codes: ScanCode[]): void =>
  storage.setItem(CODE_LIST, JSON.stringify(codes));
