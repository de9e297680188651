import type { LoginContext } from '../../records/session';

/** Adds a query that begins with "?" to an address that may have one already. */
export const withQuery = (address: string, query: string): string =>
  address + (address.indexOf('?') > 0 ? query.replace('?', '&') : query);

/** Tells an outside page that it stands in a phone's frame, and inside WeChat who looks at it. */
export function frameAddress(address: string, wechatParams?: string): string {
  return [withQuery(address, '?size=M'), wechatParams].filter(Boolean).join('&');
}

/** What the framed page is told. Only plain values travel. */
export const frameMessage = (data: object, user?: LoginContext): object => ({
  ...JSON.parse(JSON.stringify(data)),
  context: { clientType: 2, user },
});

const originOf = (address: string): string => new URL(address).origin;

/** Pages that lie on the phone itself have no origin. */
const NOWHERE = 'null';

/** The origin to which a message may be delivered, whatever the frame shows by then. */
export function receiverOf(address: string, isFirstPage: boolean): string | undefined {
  const origin = originOf(address);
  if (origin !== NOWHERE) return origin;
  return isFirstPage ? '*' : undefined;
}

interface Frame {
  window: unknown;
  address: string;
}

/** Whether a message is an answer of the framed page: from its window, and from its origin or one of ours. */
export function isAnswer(
  { source, origin }: Pick<MessageEvent, 'source' | 'origin'>,
  frame: Frame,
  ours: { server: string; client: string },
): boolean {
  if (!source || source !== frame.window) return false;
  const own = originOf(frame.address);
  if (origin === NOWHERE) return own === NOWHERE;
  return [own, originOf(ours.server), originOf(ours.client)].includes(origin);
}
