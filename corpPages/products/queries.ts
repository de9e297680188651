import { between, type Condition, contains, equals } from '../../app/conditions';
import type { Params } from '../../app/request';
import { type FilterValues, valueIn } from '../../services/filters/filterForm';

/** How each list of goods is asked for what the user has searched. */

/** What both price lists are searched for. Without a first day they know no range. */
function priceConditions(filter: FilterValues): Condition[] {
  const value = (field: string) => valueIn(filter, field);
  const [start, end, organisation] = ['startDate', 'endDate', 'salesOrgId'].map(value);
  return [
    ...(start ? [between('conditionDate', start, end || undefined)] : []),
    ...(organisation ? [equals('saleOrgId', Number(organisation), 'LONG')] : []),
  ];
}

const containsIfAny = (name: string, text: string): Condition[] => (text ? [contains(name, text)] : []);

export const listPriceConditions = (filter: FilterValues): Condition[] => [
  ...containsIfAny('productName', valueIn(filter, 'productCode')),
  ...priceConditions(filter),
];

export function customerPriceConditions(filter: FilterValues): Condition[] {
  const dimension = valueIn(filter, 'priceType');
  return [
    ...containsIfAny('productCode', valueIn(filter, 'productCode')),
    ...(dimension ? [equals('type', Number(dimension), 'LONG')] : []),
    ...containsIfAny('agent.name', valueIn(filter, 'agentName')),
    ...priceConditions(filter),
  ];
}

/** The server lists the discounts of one dimension at a time, either for classes or for products. */
export const FIRST_DIMENSION = '1';
export const FOR_CLASSES = '0';

export const discountParams = (filter: FilterValues): Params => ({
  type: valueIn(filter, 'priceType') || FIRST_DIMENSION,
  isProductClass: valueIn(filter, 'discountType') || FOR_CLASSES,
  agentKeyWord: valueIn(filter, 'agentName'),
  classKeyWord: valueIn(filter, 'cateageName'),
});

/** `inWarehouses`: the tenant keeps several, each with a stock of its own. */
export function stockParams(filter: FilterValues, inWarehouses: boolean): Params {
  const value = (field: string) => valueIn(filter, field);
  const isOn = (field: string) => value(field) === 'true';
  return {
    type: 1,
    keyword: value('productCode'),
    classid: value('orderProductCategory'),
    exsits: isOn('exsits'),
    searchTotalStock: inWarehouses && isOn('isCehckAllStock'),
    iStockId: inWarehouses ? value('stockType') : '',
    startNum: value('startInventory'),
    endNum: value('endInventory'),
    startNotUsedNum: value('startiNotUsedInventory'),
    endNotUsedNum: value('endiNotUsedInventory'),
  };
}
