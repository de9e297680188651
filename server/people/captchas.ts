/*
 * Draws picture captchas and checks what was typed from them. The text is kept under device and
 * purpose, so a new picture for the same pair replaces the former text, and the check must name
 * the same purpose as the picture did.
 */
import { randomInt } from 'node:crypto';
import { router } from '../../app/router';
import { type Endpoint, type OpenCall, open, refuse } from '../endpoints';

/** Without the ones that look alike. */
const LETTERS = 'ABCDEFGHJKMNPRSTUVWXY3456789';

/** What stands in the picture shown last, by device and purpose. */
export const seed = () => new Map<string, string>();

const keyOf = (device: string, purpose: string) => `${device} ${purpose}`;

/**
 * Sets the letters 21 units apart, at x 14, 35, 56 and 77 for four of them, and tilts each by -18
 * to 18 degrees, as the upper bound of randomInt is excluded. Three random curves are drawn over
 * them.
 */
function picture(text: string): string {
  const letters = [...text].map(
    (letter, index) =>
      `<text x="${14 + index * 21}" y="27" transform="rotate(${randomInt(-18, 19)} ${20 + index * 21} 20)">${letter}</text>`,
  );
  const lines = [0, 1, 2].map(() => `<path d="M0 ${randomInt(40)} Q50 ${randomInt(40)} 100 ${randomInt(40)}" />`);
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 40"><rect width="100" height="40" fill="#eef1f5"/>
<g fill="#31506b" font-family="Georgia, serif" font-size="24" font-weight="bold">${letters.join('')}</g>
<g fill="none" stroke="#7d93a8">${lines.join('')}</g></svg>`;
}

/** Refuses who has not read the picture on his own screen. */
export function checkCaptcha({ world, query }: Pick<OpenCall, 'world' | 'query'>, purpose: string, typed: unknown) {
  const text = world.captchas.get(keyOf(query.deviceId ?? '', purpose));
  // The stored text has capitals and digits alone, so 'k7mp ' matches K7MP. Without a picture for
  // this device and purpose the answer is refused.
  if (!text || String(typed).trim().toUpperCase() !== text) throw refuse('图片验证码错误');
}

export const endpoints: Endpoint[] = [
  open.get(router.HTTP_COMMON_CAPTCHA, ({ world }, device, purpose) => {
    const text = Array.from({ length: 4 }, () => LETTERS[randomInt(LETTERS.length)]).join('');
    world.captchas.set(keyOf(device, purpose), text);
    // Must not be cached: an old picture would show letters that no longer match the stored text.
    return new Response(picture(text), { headers: { 'content-type': 'image/svg+xml', 'cache-control': 'no-store' } });
  }),
];
