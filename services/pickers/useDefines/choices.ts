import { fetchRows } from '../../../app/query';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { waitHere } from '../../../app/views';
import { chooseFromWheel, texts, toast } from '../../ui';
import type { StockRow } from './fields';

const t = texts('services', 'choices');

export interface TransactionType {
  id: number;
  name: string;
}

export interface SalesOrganisation {
  id: number;
  saleorgName: string;
}

export const loadTransactionTypes = (quiet?: boolean) =>
  fetchRows<TransactionType>({ url: router.HTTP_ORDER_GETTRANSACTIONTYPELIST, quiet });

export const loadOrganisations = (quiet?: boolean) =>
  fetchRows<SalesOrganisation>({ url: router.HTTP_ORGANIZATION_GETORGANIZEPAGE, quiet });

/** The warehouses that hold a SKU for a customer. */
export async function loadStocks(params: {
  iSkuId?: number;
  iAgentId?: number;
  bizId?: number;
  saleOrgId?: number;
}): Promise<StockRow[] | undefined> {
  const reply = await rest.getJSON<StockRow[] | null>({
    url: router.HTTP_ORDER_GETSKUINVENTORIES,
    params,
    isAwaited: true,
  });
  return reply && (reply.data ?? []);
}

/** Quiet: nobody waits for it yet, so a dead network needn't be told. */
export type List<Row> = (quiet?: boolean) => Promise<Row[] | undefined>;

/** Starts to load a list before it is needed. If that fails, it is tried again when it is. */
export function ahead<Row>(load: List<Row>): List<Row> {
  let loading = load(true);
  return async () => {
    if (!(await loading)) loading = load();
    return loading;
  };
}

export const stockText = ({ oStock, notusedInventoryDisplay: free }: StockRow): string => {
  const name = oStock?.cName ?? '';
  return free === undefined || free === null || free === '' ? name : t('{0}[可用:{1}]', name, free);
};

/** Lets the user choose one of the server's records. */
export async function chooseRow<Row>(
  title: string,
  list: List<Row>,
  text: (row: Row) => string,
  isChosen: (row: Row) => boolean,
): Promise<Row | undefined> {
  const rows = await waitHere(list());
  if (rows?.length === 0) toast(t('暂无可选项'), 'tips');
  if (!rows?.length) return undefined;
  const items = rows.map((value) => ({ value, text: text(value) }));
  return chooseFromWheel({ title, items, value: rows.find(isChosen) });
}
