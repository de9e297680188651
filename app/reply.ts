import type { Envelope } from '../records/envelope';
import type { HidePriceSetting } from '../records/session';
import type { Shown } from '../records/shown';
import type { ListPage } from '../services/ui';
import { isPlainObject } from './utils';

/** What a reply's code asks for. The texts of the fixed ones stand with the client that shows them. */
export type ReplyAction =
  'success' | 'message' | 'sessionEnded' | 'refused' | 'defaultPassword' | 'newPassword' | 'missing' | 'unknown';

export function actionFor(code: number | undefined): ReplyAction {
  switch (code) {
    case 200:
    case 201:
      return 'success';
    case 901:
      return 'message';
    case 900:
    case 909:
      return 'sessionEnded';
    case 944:
    case 987:
    case 996:
    case 998:
    case 999:
      return 'refused';
    case 997:
      return 'defaultPassword';
    case 993:
      return 'newPassword';
    case 404:
      return 'missing';
    default:
      return 'unknown';
  }
}

type Fields = Record<string, unknown>;

/** What the user may see of a field: its value, or what stands in its place when it is hidden. */
export function maskField<T>(name: string, value: T, settings: unknown, testZero = true): T | string {
  if (!Array.isArray(settings)) return value;
  const setting = (settings as HidePriceSetting[]).find(
    (item) =>
      item.cSettingCode === 'HIDPRICE' &&
      item.cFieldsCode === name &&
      !(testZero && item.checkZero && Number(value) === 0),
  );
  return setting ? setting.cReplaceValue || '***' : value;
}

function mask(value: unknown, settings: HidePriceSetting[], testZero: boolean): void {
  if (typeof value !== 'object' || value === null) return;
  const fields = value as Fields;
  for (const [name, field] of Object.entries(fields)) {
    if (field === null || field === undefined) continue;
    if (typeof field !== 'object') fields[name] = maskField(name, field, settings, testZero);
    else if (name !== 'oldData') mask(field, settings, testZero);
  }
}

/** Replaces hidden prices in place, at every depth. Amounts that are shown when zero stay zero. */
export function maskPrices<T>(value: T, settings: unknown, testZero = true): Shown<T> {
  if (Array.isArray(settings)) mask(value, settings as HidePriceSetting[], testZero);
  return value as Shown<T>;
}

/** Masks a reply and keeps the true values under `oldData`. */
export function maskReply<T>(reply: Envelope<T>, settings: unknown): Envelope<T> {
  if (typeof settings === 'number') return reply;
  const oldData = structuredClone(reply);
  maskPrices(reply, settings);
  reply.oldData = oldData;
  return reply;
}

/** The data of a reply to `getJSON` as the server sent it. Replies to `postData` are never masked. */
export const unmasked = <T>(reply: Envelope<unknown, T>): T => (reply.oldData ?? reply).data as T;

/** Lists name their rows and their number of rows in several ways. */
const ROWS = ['content', 'data', 'list', 'orders'];
const TOTALS = ['totalElements', 'totalCount', 'count', 'total'];

/** A full page means that more may follow: some lists don't say how many there are, others count this page only. */
export function toPage<Row>(data: unknown, page: number, pageSize: number): ListPage<Row> {
  const fields: Record<string, unknown> = isPlainObject(data) ? data : { content: data };
  const rows = (ROWS.map((name) => fields[name]).find(Array.isArray) ?? []) as Row[];
  const total = TOTALS.map((name) => fields[name]).find((value) => typeof value === 'number') as number | undefined;
  const known = (page - 1) * pageSize + rows.length;
  if (total === undefined) return { rows, total: rows.length < pageSize ? known : Number.POSITIVE_INFINITY };
  return { rows, total: rows.length >= pageSize && total <= known ? Number.POSITIVE_INFINITY : total };
}
