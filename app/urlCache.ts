import type { Envelope } from '../records/envelope';
import { router } from './router';

interface CachedReply {
  url: string;
  timeLength: number;
  time?: number;
  data?: Envelope;
}

/** The slow-changing lists whose replies are kept for a while, when a request asks for it. */
export const urlCache: CachedReply[] = [
  { url: router.HTTP_PRODUCT_GETHOTPRODUCTCLASS, timeLength: 600 },
  { url: router.HTTP_PRODUCT_GETCLASSES, timeLength: 600 },
  { url: router.HTTP_ORDER_GETORDERSTATUSCOUNTS, timeLength: 120 },
  { url: router.HTTP_PAYMENT_GETAGENTFUND, timeLength: 180 },
];

export function cachedReply(path: string, now = Date.now()): Envelope | undefined {
  const row = urlCache.find(({ url }) => url === path.split('?')[0]);
  return row?.time !== undefined && now - row.time <= row.timeLength * 1000 ? row.data : undefined;
}

let emptied = 0;

export function keepReply(path: string, reply: Envelope, asked: number): void {
  // What a path with a query of its own brings may be a part only.
  const row = urlCache.find(({ url }) => url === path);
  // What was asked before the cache was emptied may concern another login or supplier.
  if (!row || reply.code !== 200 || asked < emptied) return;
  row.time = asked;
  row.data = reply;
}

export function clearUrlCache(): void {
  emptied = Date.now();
  for (const row of urlCache) {
    row.time = undefined;
    row.data = undefined;
  }
}
