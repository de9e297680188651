import { shell } from '../../app/host';
import type { Sink } from './localPrint';
import { STYLE } from './writeHtml';

/** Pieces of a receipt, and how wide they are in pixels. */
export interface Strips {
  strips: string[];
  width: number;
}

/** A strip as a JPEG in Base64. It is laid out where nobody sees it and the client's styles don't reach. */
async function drawStrip(strip: string, width: number): Promise<string> {
  const holder = document.createElement('div');
  holder.style.cssText = 'position:absolute;width:0;height:0;overflow:hidden';
  const paper = document.createElement('div');
  paper.id = 'printop';
  paper.style.cssText = `display:inline-block;overflow:hidden;width:${width}px;background:#fff;color:#000;line-height:normal`;
  paper.innerHTML = STYLE + strip;
  holder.attachShadow({ mode: 'open' }).append(paper);
  document.body.append(holder);
  try {
    const picture = await shell()!.printing!.toImage(paper, 'image/jpeg');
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
