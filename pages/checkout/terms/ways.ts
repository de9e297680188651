import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import type { Numeric } from '../../../records/decimal';

/** One way to pay, to settle or to ship. */
export interface Way {
  /** What an order keeps of it: its code, or its id where it has none. */
  key: string;
  name: string;
  id?: Numeric;
}

/** Answers nothing when the server refused or didn't answer. */
async function fetchWays<Row>(url: string, toWay: (row: Row) => Way, params?: object): Promise<Way[] | undefined> {
  const reply = await rest.getJSON<Row[] | null>({ url, params: { ...params } });
  return reply?.code === 200 ? (reply.data ?? []).map(toWay) : undefined;
}

export const fetchPayWays = () =>
  fetchWays<{ cCode: string; cName: string }>(router.HTTP_BASE_GETSTATUSFORPAYWAYCODES, ({ cCode, cName }) => ({
    key: cCode,
    name: cName,
  }));

export const fetchSettlements = () =>
  fetchWays<{ id: Numeric; name: string }>(
    router.HTTP_BASE_GETSETTLEMENTWAYLIST,
    ({ id, name }) => ({ key: String(id), name }),
    { iDepth: 1 },
  );

export const fetchShippings = () =>
  fetchWays<{ id: Numeric; code: string; name: string }>(
    router.HTTP_BASE_GETSHIPPINGCHOICESLIST,
    ({ id, code, name }) => ({ key: code, name, id }),
  );
