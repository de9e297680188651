/*
 * Plays the card reader and the printer of a POS terminal with boxes on the screen. A page
 * registers handlers and gets an id for them; run then either asks about a charge and answers the
 * handler of that id, or collects pictures until the last one shows the receipt. toImage remembers
 * the text on each picture it draws, and print looks it up for the alt text.
 */
import { html } from 'lit-html';
import type { NativeShell, TerminalOrder, TerminalRecord } from '../records/nativeShell';
import type { Phone } from './phone';
import { canvasOf } from './pictures';

type Shell = Pick<NativeShell, 'plugins' | 'printing'>;

/** An ordinary phone has no such hardware. */
export const noTerminal: Shell = { plugins: { register: () => '', run: () => {}, runSync: () => undefined } };

/** Paper of 58 mm, printed with 203 dots per inch. */
const PROFILE = ['5.0', '', '', '', '', 203, '', '', '', '', '', 'SUNMI', 'V2_PRO'].join();

/** Looks like the code of a text, but no scanner reads it. */
function drawCode(kind: 1002 | 1003, text: string): string {
  const [columns, rows] = kind === 1003 ? [21, 21] : [70, 1];
  // Cells are 8 pixels wide. The square becomes 168 by 168; the strip becomes 560 by 160, and its
  // single row of bars fills the whole height.
  const { canvas, context } = canvasOf(columns * 8, Math.max(rows * 8, 160));
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.fillStyle = '#000';
  for (let cell = 0; cell < columns * rows; cell += 1) {
    // The text repeats over the cells, so equal texts give equal patterns. For "B", code 66, cell
    // 0 gives 462 % 5 = 2 and stays white, while cell 1 gives 528 % 5 = 3 and turns black.
    if ((text.charCodeAt(cell % text.length) * (cell + 7)) % 5 < 3) continue;
    context.fillRect((cell % columns) * 8, Math.floor(cell / columns) * 8, 8, canvas.height / rows);
  }
  return canvas.toDataURL();
}

/** A POS terminal reads cards and prints receipts. */
export function createTerminal({ screen }: Phone): Shell {
  const waiting: Parameters<Shell['plugins']['register']>[] = [];
  /** What stands on the pictures that were drawn for the printer. */
  const drawn = new Map<string, string>();
  let paper: string[] = [];

  async function charge(id: string, order: TerminalOrder) {
    const text = `${order.amt} fen for ${order.extOrderNo}`;
    const answer = await screen.confirm(text, 'Charge a card?', ['Charge', 'Cancel']);
    const transData: TerminalRecord =
      answer === 0 ? { resCode: '00', ...order } : { resCode: 'C1', resDesc: '交易已取消' };
    // Only the first of the registered handlers is answered; an id without handlers is passed
    // over.
    waiting[Number(id)]?.[0]?.({ transData } as never);
  }

  function print(picture: string, end: string) {
    // The whole data URL is the key into drawn, so a text is found only if toImage made the
    // picture as image/jpeg.
    paper.push(`data:image/jpeg;base64,${picture}`);
    if (end !== 'true') return;
    const pieces = paper;
    // A fresh list lets the next receipt be collected while this one is still on the screen.
    paper = [];
    const view = html`
      <div class="paper">${pieces.map((piece) => html`<img src=${piece} alt=${drawn.get(piece) ?? ''} />`)}</div>`;
    // The view has nothing that answers, so leaving is the only way out, and the rejection it
    // causes is expected.
    screen.ask('A receipt', () => view).catch(() => {});
  }

  return {
    plugins: {
      // push answers with the new length, so the first registration gets "0", its index in
      // waiting.
      register: (...handlers) => String(waiting.push(handlers) - 1),
      run(_service, _action, values) {
        const [first, second, third, last] = values as string[];
        if (first === 'UMS') void charge(third!, JSON.parse(last!));
        else if (second === 'print') print(third!, last!);
      },
      runSync: () => PROFILE,
    },
    printing: {
      drawCode,
      async toImage(element, type) {
        const { offsetWidth: width, offsetHeight: height } = element;
        // An SVG shown as a picture doesn't see the page's stylesheets: only styles that the
        // element carries itself take effect.
        const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
          <foreignObject width="100%" height="100%">${new XMLSerializer().serializeToString(element)}</foreignObject>
        </svg>`;
        const picture = new Image();
        picture.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
        await picture.decode();
        const { canvas, context } = canvasOf(width, height);
        // A canvas starts out transparent, which JPEG can't hold; without the white the paper
        // would come out black.
        context.fillStyle = '#fff';
        context.fillRect(0, 0, width, height);
        context.drawImage(picture, 0, 0);
        const image = canvas.toDataURL(type);
        drawn.set(image, [...element.querySelectorAll('p')].map(({ textContent }) => textContent).join('\n'));
        return image;
      },
    },
  };
}
