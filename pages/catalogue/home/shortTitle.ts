/** Notices run in one line: a long title is cut. */
export const shortTitle = (title?: string | null): string =>
  title && title.length > 15 ? `${title.slice(0, 13)}...` : (title ?? '');
