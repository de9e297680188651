import { shell } from '../../app/host';
import type { Sink } from './localPrint';
import { styleOf } from './writeHtml';

/** A terminal that draws longer than this has given up, and must not hold up the next receipt. */
const PATIENCE = 30_000;

/** Pieces of a receipt, and how wide they are in pixels. */
export interface Strips {
  strips: string[];
  width: number;
}

/** A strip as a JPEG in Base64. It is laid out where nobody sees it. */
async function drawStrip(strip: string, width: number): Promise<string> {
  const holder = document.createElement('div');
  holder.style.cssText = 'position:absolute;width:0;height:0;overflow:hidden';
  const style = `display:inline-block;overflow:hidden;width:${width}px;background:#fff;color:#000;line-height:normal`;
  holder.innerHTML = `<div id="printop" style="${style}">${strip}${styleOf('#printop')}</div>`;
  document.body.append(holder);
  const tooLate = new Promise<never>((_, fail) => setTimeout(fail, PATIENCE, new Error('The strip was not drawn')));
  try {
    const drawn = shell()!.printing!.toImage(holder.querySelector('div')!, 'image/jpeg');
    const picture = await Promise.race([drawn, tooLate]);
    return picture.slice(picture.indexOf(',') + 1);
  } finally {
    holder.remove();
  }
}

/** Each strip is drawn when the printer has the one before. For more copies it gets the same pictures again. */
export async function sendStrips({ strips, width }: Strips, copies: number, send: Sink): Promise<void> {
  const pictures: string[] = [];
  const sendNext = (picture: string, index: number) => send(picture, index === strips.length - 1 ? 'true' : 'false');
  for (const [index, strip] of strips.entries()) {
    pictures.push(await drawStrip(strip, width));
    sendNext(pictures[index]!, index);
  }
  for (let copy = 1; copy < copies; copy += 1) pictures.forEach(sendNext);
}
