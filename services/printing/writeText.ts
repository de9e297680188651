/*
 * Sets each line of a receipt as one plain string, in which blanks stand for the distances between
 * cells, and adds a description of each cell. Both come from the same written cells, so a
 * described text includes its blanks.
 */
import { boxOf, type Component, codeOf, isText, textOf } from './template';

function writeCell(cell: Component, before: Component | undefined, signsPerUnit: number): string {
  const { left, width } = before ? boxOf(before) : { left: 0, width: 0 };
  const isApart = left > 0;
  const gap = isApart ? (boxOf(cell).left - left - width) * signsPerUnit : 0;
  // Rounding to six decimals first keeps floating-point noise from adding a blank. A gap of 0.5 at
  // 6.8 signs per unit is 3.4, so 4 blanks; overlaps give none.
  const blanks = ' '.repeat(Math.max(0, Math.ceil(Number(gap.toFixed(6)))));
  const end = isApart ? ' ' : '';
  if (isText(cell)) return blanks + textOf(cell) + end;
  if (cell.Ident === 'VokImage') return `${blanks}/*[Vok${cell.Name}]*/${end}`;
  return codeOf(cell) ? end : `${blanks}    ${end}`;
}

function describe(cell: Component, text: string) {
  if (isText(cell)) return { text, font: cell.Font, type: 'text' };
  const { Guid: guid, Image: image, Name: name, Ident: type } = cell;
  return { text, guid, image, name, code: cell.Code?.Value, imageType: cell.BarCodeType?.Ident, type };
}

/** The lines of a receipt as texts, for printers that set them themselves. Blanks keep the cells apart. */
export function writeText(groups: Component[][][], pageWidth: number) {
  const signsPerUnit = pageWidth > 6 ? 6.8 : 13.6;
  return groups.flat().map((line) => {
    const cells = line.map((cell, index) => writeCell(cell, line[index - 1], signsPerUnit));
    return { text: cells.join(''), attrs: line.map((cell, index) => describe(cell, cell.Text ? cells[index]! : '')) };
  });
}
