import { boxOf, type Component, isText, sortBy } from './template';

/** Cells stand on one line when their tops differ by no more than this. */
const SAME_LINE = 0.2;

const isBelow = (cell: Component, first: Component) =>
  Number((boxOf(cell).top - boxOf(first).top).toFixed(6)) > SAME_LINE;

function linesOf(band: Component): Component[][] {
  const lines: Component[][] = [[]];
  for (const cell of sortBy('top', Object.values(band.Components ?? {}))) {
    const [first] = lines.at(-1)!;
    if (first && isBelow(cell, first)) lines.push([]);
    lines.at(-1)!.push(cell);
  }
  return lines.map((line) => sortBy('left', line));
}

/** The lines of each component, as lists of cells. What has no place of its own goes with what is before it. */
export function formLines(components: Component[]): Component[][][] {
  const groups: Component[][][] = [];
  for (const component of components) {
    const lines = isText(component) ? linesOf(component) : [[component]];
    if (component.ClientRectangle) groups.push(lines);
    else groups.at(-1)!.push(...lines);
  }
  return groups;
}
