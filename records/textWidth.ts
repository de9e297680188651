/** The width of a text in half-width characters: a Chinese one counts twice. */
export const getByteLength = (text: string | null | undefined): number =>
  (text ?? '').replace(/[\u4E00-\u9FA5]/g, '  ').length;
