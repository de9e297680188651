/*
 * Turns the lines of a receipt, each a row of positioned cells, into HTML paragraphs and joins
 * these into strips. The writers nested in `writeHtml` share its scales and the one cell chosen as
 * title. `writeLine` goes through a line from left to right, works out the gap before each cell
 * and hands the cell to the writer for its kind. The result keeps the nesting of groups and lines,
 * because `cutStrips` counts finished groups to place its cuts.
 */
import type { Printing } from '../../records/nativeShell';
import type { Paper } from './paper';
import { boxOf, type Component, codeOf, isText, textOf } from './template';

/** The style of the lines in a receipt, or in the element that the selector names. */
export const styleOf = (place = '') => `<style>
  ${place} p { margin: 0; padding: 0; white-space: nowrap; position: relative; }
  ${place} img, ${place} span { display: inline-block; }
  ${place} span { white-space: normal; word-break: break-all; }
</style>`;

/**
 * Matches only if the whole text consists of these signs. The hyphen isn't among them: "*****" is
 * a rule, but hyphens need a run of six.
 */
const PUNCTUATION = /^[~!@#$^&*()=|{}'%:;,[\].<>/?`！￥…（）—【】‘；：”“。，、？]+$/;

/** A text that only draws a line across the receipt. */
const isRule = (text: string) => text.includes('------') || PUNCTUATION.test(text);

/**
 * One pass over the text, so the ampersands it writes are not escaped again: `&` becomes `&#38;`.
 * Quotes are included because the results also stand in quoted attributes.
 */
const markup = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

const NOTHING = '&nbsp;';

/** Writes each line of a receipt as a paragraph. */
export function writeHtml(groups: Component[][][], { scale, fontScale }: Paper, drawCode: Printing['drawCode']) {
  const px = (length: number) => `${Math.round(length * scale)}px`;
  const firstText = groups.flat().find((line) => line.some(isText));
  // The first line with a text gives the title only if that text is its sole cell. `writeText`
  // compares by identity, so an equal text further down isn't centred.
  const title = firstText?.length === 1 && !textOf(firstText[0]!).includes('------') ? firstText[0] : undefined;

  function writeText(cell: Component, gap: number): string {
    const text = textOf(cell);
    const isLow = isRule(text);
    const [family, size] = (cell.Font ?? '').split(';');
    const style = [
      `margin:0 0 0 ${px(gap)}`,
      `width:${px(boxOf(cell).width)}`,
      isLow && 'line-height:8px',
      family && `font-family:${family}`,
      size && `font-size:${Math.round(Number(size) * fontScale * (isLow ? 1.5 : 1))}px`,
      `vertical-align:${cell.VertAlignment ?? 'center'}`,
      `text-align:${cell === title ? 'center' : 'inherit'}`,
    ];
    return `<span style="${markup(style.filter(Boolean).join(';'))}">${markup(text) || NOTHING}</span>`;
  }

  function writePicture(cell: Component, gap: number, source = ''): string {
    const { top, width, height } = boxOf(cell);
    const style = `width:${px(width)};height:${px(height)};margin:0 ${px(top)} 0 ${px(gap)}`;
    return `<img src="${markup(source)}" style="${style}">`;
  }

  function writeCode(cell: Component, gap: number): string {
    const code = codeOf(cell);
    if (!code) return `<span>${NOTHING.repeat(4)}</span>`;
    const { text, format } = code;
    const source =
      format === 'qrcode' ? drawCode(1003, text) : drawCode(1002, text, { format: format.toUpperCase(), fontSize: 24 });
    return writePicture(cell, gap, source);
  }

  function writeLine(line: Component[]): string {
    let end = 0;
    const cells = line.map((cell) => {
      const { left, width } = boxOf(cell);
      // Margins count from the end of the cell before: after one with left 10 and width 20, a cell
      // at 35 gets 5. Overlapping cells get a negative margin.
      const gap = left - end;
      end = left + width;
      if (isText(cell)) return writeText(cell, gap);
      return cell.Ident === 'VokImage' ? writePicture(cell, gap, cell.Image) : writeCode(cell, gap);
    });
    return `<p>${cells.join('')}</p>`;
  }

  return groups.map((lines) => lines.map(writeLine));
}

/** Cuts a receipt into pieces that a terminal can draw one by one, between its lines. */
export function cutStrips(groups: string[][]): string[] {
  const strips = [''];
  let finished = 0;
  for (const lines of groups) {
    for (const line of lines) {
      strips.push(strips.pop() + line);
      // The cut comes after the first line of the group that follows four finished ones. With one
      // line per group, the first strip holds five lines and later ones four, since the group just
      // cut counts towards the next strip.
      if (finished < 4) continue;
      strips.push('');
      finished = 0;
    }
    finished += 1;
  }
  return strips.filter(Boolean);
}
