import type { OrderDefinitions } from '../records/defines';
import type { Order } from '../records/order';
import type { ScanCode } from '../records/scanCode';

/** What screens hand to one another while the client runs. */
export interface CacheEntries {
  /** The order being written at the checkout, with all that belongs to it. */
  order: Order;
  /** The quick-order selection. */
  sanOrderProcuts: unknown;
  /** The scanned codes, inside WeChat. */
  codeList: { list: ScanCode[] };
  orderListSearchParams: unknown;
  /** Read and deleted by the manager's document list. */
  orderListSearchParamsOnce: unknown;
  orderManageSearchParams: unknown;
  receiptListSearchParams: unknown;
  customerListSearchParams: unknown;
  /** The tenant's own fields of documents, by the address that they were asked for. */
  documentDefines: Record<string, { definitions: OrderDefinitions; readAt: number } | undefined>;
  salesOrganisations: { organisations: { id: number; name: string }[]; readAt: number };
}

type Entry<Key extends string> = Key extends keyof CacheEntries ? CacheEntries[Key] : unknown;

const entries = new Map<string, unknown>();

/** Lives until logout or until the client reloads; it keeps the very records it is given. */
export const cache = {
  get: <Key extends string>(key: Key) => entries.get(key) as Entry<Key> | undefined,

  set<Key extends string>(key: Key, value: Entry<Key>): void {
    entries.set(key, value);
  },

  /** Deletes one key, or several separated by commas. */
  del(keys: string): void {
    for (const key of keys.startsWith(',') ? [keys] : keys.split(',')) entries.delete(key);
  },

  /** Answers a function that puts these entries back as they are now. */
  remember(...keys: string[]): () => void {
    const kept = keys.map((key) => [key, entries.get(key)] as const);
    return () => {
      for (const [key, value] of kept) entries.set(key, value);
    };
  },

  clear: (): void => entries.clear(),
};
