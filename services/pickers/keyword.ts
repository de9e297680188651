/** A keyword is a regular expression. While it is none yet, the one before it stays in force. */
export function toPattern(keyword: string, earlier: RegExp): RegExp {
  try {
    return new RegExp(keyword);
  } catch {
    return earlier;
  }
}

export const ANYTHING = /(?:)/;
