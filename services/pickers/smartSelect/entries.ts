import { router } from '../../../app/router';

export type Item = Record<string, unknown>;

/** What an opener asks of the list. */
export interface SmartSelectQuery {
  pageTitle?: string;
  /** One endpoint, or one for each level of a cascade. */
  serverUrl?: string | string[];
  method?: string;
  httpParams?: Record<string, unknown>;
  fieldValue?: string;
  fieldName?: string;
  /** The field of the reply that holds the list. */
  entity?: string;
  phoneImg?: boolean;
  selectValue?: string | number;
  /** Offers "无", whose value is empty. */
  isOptional?: boolean;
  /** The first tap hands back. */
  backOnSelect?: boolean;
  container?: unknown;
}

export interface Entry {
  value: string;
  name: string;
  cPhoneImage?: string;
  checked: boolean;
  item: Item;
}

export const DEFAULT_BANK = 'img/icon/default-bank.png';

/** A forest's leaves in its own order. */
function leaves(nodes: Item[]): Item[] {
  return nodes.flatMap((node) => {
    const children = node.oSubNodes as Item[] | undefined;
    return children?.length ? leaves(children) : [node];
  });
}

function listIn(data: unknown, url: string, entity?: string): Item[] {
  const list = entity ? (data as Item)[entity] : data;
  if (!Array.isArray(list)) return [];
  return url === router.HTTP_BASE_GETSETTLEMENTWAYLIST ? leaves(list) : list;
}

/** Makes the rows of one list. `picture` completes the address of a relative picture. */
export function toEntries(
  data: unknown,
  url: string,
  query: SmartSelectQuery,
  picture: (address: string) => string | undefined,
): Entry[] {
  const { fieldValue = 'id', fieldName = 'cName', selectValue } = query;
  const isBanks = url === router.HTTP_BASE_GETBANKS;
  const entries = listIn(data, url, query.entity).map((item): Entry => {
    const image = (item.phoneImage ?? item.cPhoneImage) as string | undefined;
    return {
      // Where a record has no such key, its field may be missing or empty.
      value: String((item[fieldValue] === '' ? undefined : item[fieldValue]) ?? item.id ?? ''),
      name: String(item[fieldName] ?? item.cName ?? item.name ?? ''),
      cPhoneImage: image ? picture(image) : isBanks || query.phoneImg ? DEFAULT_BANK : undefined,
      checked: selectValue !== undefined && String(selectValue) === String(item.id),
      item,
    };
  });
  if (!isBanks) return entries;
  const isOutside = ({ item }: Entry) => String(item.phoneImage ?? item.cPhoneImage ?? '').startsWith('http');
  return [...entries.filter(isOutside), ...entries.filter((entry) => !isOutside(entry))];
}
