import { router } from '../../app/router';
import { type Endpoint, open } from '../endpoints';

/** Pictures of codes keep nothing. */
export const seed = () => ({});

/** Pseudo code: it looks like one, and nobody can scan it. */
export function drawCode(text = '-'): Response {
  const side = 25;
  const cells = Array.from({ length: side * side }, (_, cell) => {
    const isDark = (text.charCodeAt(cell % text.length) * (cell + 7)) % 5 < 2;
    return isDark ? `M${cell % side} ${Math.floor(cell / side)}h1v1h-1z` : '';
  });
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-2 -2 29 29"><path fill="#fff" d="M-2-2h29v29H-2z"/><path d="${cells.join('')}"/></svg>`;
  return new Response(picture, { headers: { 'content-type': 'image/svg+xml' } });
}

export const endpoints: Endpoint[] = [open.get(router.HTTP_BARCODE_CREATE, ({ query }) => drawCode(query.url))];
