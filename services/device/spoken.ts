/** Recognisers close what they hear with a mark, or begin with one. */
const withoutMark = (piece: string): string => {
  const shorter = piece.replace(/[。，？！]$/, '');
  return shorter === piece ? piece.replace(/^[。，？！]/, '') : shorter;
};

/** Joins what was heard: pieces, or one text that counts as its characters. */
export const joinSpoken = (heard: string | string[]): string => [...heard].map(withoutMark).join('');
