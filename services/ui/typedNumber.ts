import { regs } from '../../records/patterns';

/** What the keyboards of phones write for a point, Chinese ones included; full-width signs are normalised before. */
const POINTS = /[,。、·]/g;

/** The text with plain digits and points, whatever else stands in it. */
export const plainSigns = (text: string): string => text.normalize('NFKC').replace(POINTS, '.');

/** The number of a phone or of a document with plain letters and digits: Chinese keyboards may type wide ones. */
export const plainCode = (text: string): string =>
  text.replace(/[０-９Ａ-Ｚａ-ｚ＋－]/g, (sign) => sign.normalize('NFKC'));

/**
 * What nobody has typed: marks without a width, which come with copied texts, and the thin blanks that a Chinese keyboard
 * puts between syllables. Emoji need U+200D.
 */
export const UNSEEN = /[\u00ad\u200b\u200c\u200e\u200f\u2006\u202a-\u202e\u2060-\u2069\ufeff]+/g;

/** Copied phone numbers come in groups, from some address books also with marks that nobody sees. */
export const withoutBlanks = (text: string): string => text.replace(/[\s\u202a-\u202e]/g, '');

/**
 * The digits of a mobile number that was copied from an address book, like "+86 138 0000 0001", without the country that
 * stands beside its field or goes without saying. Any other text stays as it is.
 */
export function plainMobile(text: string, code = '86', isMobile = (number: string) => regs.phone.test(number)): string {
  const signs = withoutBlanks(text.normalize('NFKC')).replace(/[()\p{Pd}]/gu, '');
  const country = `+${code}`;
  const number = signs.startsWith(country) ? signs.slice(country.length) : signs;
  // A country's rule may take any digits: then it doesn't tell when a number is whole.
  return isMobile(number) && !isMobile(code + number) ? number : text;
}

/** Only a pasted number can look like "1,200": a comma that is typed becomes a point before the next digit. */
const GROUPED = /^\D*[1-9]\d{0,2}(,\d{3})+(?!\d)/;

/** "1.500.000" can come about by a key, too, in the midst of "1500.000". A single group may be a fraction. */
const PASTED = /^\D*[1-9]\d{0,2}((,\d{3})+|(\.\d{3}){2,})(?!\d)/;

/**
 * How every field reads a number while it is typed: digits and one point. A second point that is typed is none,
 * others part thousands. Digits too many are not taken, instead of being rounded or joined to the others:
 * 12.5 pieces become neither 13 nor 125.
 */
export function typedNumber(text: string, decimals?: number, isByKey = false): string {
  const ungrouped = plainMobile(text)
    .normalize('NFKC')
    .replace(isByKey ? GROUPED : PASTED, (digits) => digits.replace(/[,.]/g, ''));
  const number = plainSigns(ungrouped)
    .replace(/(\..*)\.$/, '$1')
    .replace(/[^\d.]|\.(?=.*\.)/g, '');
  const [whole = '', fraction] = number.split('.');
  return fraction === undefined ? whole : `${whole}.${fraction.slice(0, decimals)}`;
}

/** The number that stands in a field that is left: "12." is 12, ".5" is 0.5. */
export const finishedNumber = (text: string): string => text.replace(/\.$/, '').replace(/^\./, '0.');
