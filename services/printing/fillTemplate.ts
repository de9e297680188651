import { isPlainObject } from '../../app/utils';
import { type Component, type Page, sortBy } from './template';

type DataRecord = Record<string, unknown>;

/** The texts of a template that begin with a marker such as `{发货单.单号}`. */
export function markersIn(value: unknown): string[] {
  if (typeof value === 'string') return value.match(/^\{.*?\}/) ?? [];
  return isPlainObject(value) ? Object.values(value).flatMap(markersIn) : [];
}

/** What the data source calls by this name. Of several the last one counts, and the outer before the inner. */
function find(tree: DataRecord, name: string): DataRecord | undefined {
  let found: DataRecord | undefined;
  for (const [key, node] of Object.entries(tree)) {
    if (key === 'Relations' || key === 'Parent') break;
    if (!isPlainObject(node)) continue;
    if (node.Name === name || node.Alias === name) return node;
    found = find(node, name) ?? found;
  }
  return found;
}

/** What a marker stands for: a value, or one in each row of a list. */
interface Field {
  list?: string;
  values: string[];
}

function readField(data: DataRecord, list: string, name: string): Field {
  const rows = [data[list]].flat();
  if (rows.length === 0) throw new Error(`There are no rows in ${list}`);
  const step = (value: unknown, part: string) => (isPlainObject(value) ? value[part] : value);
  return { list, values: rows.map((row) => String(name.split('.').reduce(step, row) ?? '')) };
}

/** The fields that a template names in Chinese, by their markers and by the English ones of the same fields. */
function readFields(markers: string[], dataSource: DataRecord, data: DataRecord): Map<string, Field> {
  const fields = new Map<string, Field>();
  for (const marker of markers) {
    const path = marker.slice(1, -1).split('.');
    if (path.length < 2 || !/[\u4e00-\u9fff]/.test(path[0]!)) continue;
    // The first of three names the data as a whole.
    const [sourceName, fieldName] = path.length > 2 ? path.slice(1) : path;
    const source = find(dataSource, sourceName!);
    const name = source && find(source, fieldName!)?.Name;
    // What the data source doesn't know leaves its place empty.
    const field = name ? readField(data, String(source.Name), String(name)) : { values: [''] };
    fields.set(marker, field);
    if (name) fields.set(`{${source.Name}.${name}}`, field);
  }
  return fields;
}

/** A copy with what the markers in its texts stand for. */
function fill(value: unknown, textFor: (marker: string) => string): unknown {
  if (typeof value === 'string') return value.replace(/\{.*?\}/g, textFor);
  if (!isPlainObject(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, fill(inner, textFor)]));
}

/**
 * The components of a page from top to bottom, with the document's data in them. The band that names a list is there
 * for each of its rows; elsewhere a list shows its first one.
 */
export function fillPage({ Components }: Page, dataSource: DataRecord, data: DataRecord): Component[] {
  const fields = readFields(markersIn(Components), dataSource, data);
  const lists = [...fields.values()].filter(({ values }) => values.length > 1);
  /** How many rows the lists have whose band is yet to come. */
  const waiting = new Map(lists.map(({ list, values }) => [list, values.length]));
  return sortBy('top', Object.values(Components)).flatMap((component) => {
    const list = [...waiting.keys()].find((name) => Object.values(component).includes(name));
    const length = waiting.get(list) ?? 1;
    waiting.delete(list);
    return Array.from({ length }, (_, row) => {
      const textFor = (marker: string) => {
        const field = fields.get(marker);
        return field ? field.values[field.list === list ? row : 0]! : marker;
      };
      return fill(component, textFor) as Component;
    });
  });
}
