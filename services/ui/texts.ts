/**
 * Texts stand in the code in Chinese. In a multi-language build they are looked up
 * by the resource key that the texts tool has given them.
 */
export type Translate = (text: string, ...slots: (string | number)[]) => string;

/** For each source file, its texts and their serial numbers. */
export type TextKeys = Record<string, Record<string, string>>;

let language = 'zh-cn';
let keys: TextKeys | undefined;
let lookUp: (key: string) => string | undefined = () => undefined;

export function setTexts(newLanguage: string, newKeys: TextKeys, newLookUp: typeof lookUp): void {
  language = newLanguage;
  keys = newKeys;
  lookUp = newLookUp;
}

/** What the server leaves open with null leaves its slot empty. */
const fillSlots = (text: string, slots: (string | number | null)[]): string =>
  text.replace(/\{(\d+)\}/g, (slot, index) => (index < slots.length ? String(slots[index] ?? '') : slot));

/** The texts of one source file, named by its folder at the top and its own name. */
export function texts(area: string, file: string): Translate {
  const source = `${area}_${file}`;
  return (text, ...slots) => {
    const number = keys?.[source]?.[text];
    // A text without a translation is better read in Chinese than not at all.
    return fillSlots((number && lookUp(`KLX_Dovrik_${source}_${number}`)) || text, slots);
  };
}

/** "11月", "November". */
export const monthName = (month: number): string =>
  new Date(2000, month - 1).toLocaleString(language, { month: language.startsWith('zh') ? 'short' : 'long' });
