/*
 * Answers the staff's questions about prices: the list prices, the prices agreed with customers,
 * and the discount rates. Nothing is stored here; each request builds its rows anew from the
 * offers and the terms of the asker's company. The two price lists share pricesOf, which spreads
 * an offer into rows by SKU and quantity, and the rates go through toRate. Each of these three
 * checks the asker's right first and leaves the paging to select.
 */
import { router } from '../../app/router';
import { FloatCalc } from '../../records/decimal';
import { checkRight } from '../asker';
import { type ListRequest, select } from '../conditions';
import { daysAgo } from '../dates';
import { type Call, type Endpoint, get, post } from '../endpoints';
import { classes } from './articles';
import { type CustomerTerms, dimensions, holdsFor, termsOf } from './customerTerms';
import { type Offer, offersOf, priceIn } from './offers';

/** The price lists that a supplier's staff look things up in: they follow from the catalogue and the customers' terms. */
export const seed = () => ({});

type Asked = Pick<Call, 'world' | 'asker'>;

/**
 * The empty query replaces the request's own, which is about the price list and not about which
 * offers to take.
 */
const allGoods = (asked: Asked): Offer[] => offersOf({ ...asked, query: {} });

/** What one piece of each SKU costs, and what it costs from each quantity on. */
function pricesOf({ article, shop }: Offer, percent?: number) {
  const { cCode: code, cName: name, oUnit, hasSpecs } = article;
  return article.lsProductSkus.flatMap(({ cSpecDescription, fSalePrice, lsPriceJustifyItems = [] }) => {
    // Steps from 1 or less are dropped because the row from 0 already covers them. A sale price of
    // 10 with steps 1 at 10 and 24 at 9 gives two rows: from 0 at 10, and from 24 at 9.
    const tiers = lsPriceJustifyItems.filter(({ iLowerlimit }) => iLowerlimit > 1);
    return [{ iLowerlimit: 0, iPrice: fSalePrice }, ...tiers].map(({ iLowerlimit, iPrice }) => ({
      product: { code, name, unit: oUnit && { name: oUnit.cName } },
      sku: hasSpecs ? { specDescription: cSpecDescription } : undefined,
      lowerLimit: iLowerlimit,
      price: priceIn(shop, iPrice, percent),
      saleOrgId: shop.saleOrgId,
    }));
  });
}

/**
 * Joined into one text, so that a single condition can look at both the name and the code.
 */
const nameAndCode = ({ product }: ReturnType<typeof pricesOf>[number]) => `${product.name} ${product.code}`;

const dayOf = (date: string) => date.slice(0, 10);

/**
 * Worked out once on loading, so it stays the same for as long as the server runs.
 */
const listedSince = dayOf(daysAgo(200));

/** A discount names whom it is for in a field of its own for each dimension. */
const HOLDERS: Record<number, string> = { 1: 'oAgent', 2: 'oAgentCategory', 3: 'oAgentLevel', 4: 'oAgentArea' };

function toRate(asked: Asked, { dimension, name, goods, isForProduct, percent, ...terms }: CustomerTerms) {
  const customer = asked.world.company.customers.find((one) => one.name === name);
  // The terms know their goods by text only: a product's name, or the path of a class. The product
  // is looked up only where the terms are for one, since allGoods builds the whole list of offers
  // for each call.
  const product = isForProduct && allGoods(asked).find(({ article }) => article.cName === goods);
  const productClass = asked.world.classes.find(({ id }) => id === classes.get(goods)?.id);
  // The first key depends on the dimension: value 3 puts the holder under oAgentLevel. A holder
  // that is no customer by name gets an empty code. A percent of 95 becomes a rate of 0.95.
  return {
    [HOLDERS[dimension.value]!]: { code: customer?.code ?? '', name },
    oProduct: product ? { cCode: product.article.cCode, cName: goods } : undefined,
    oProductClass: productClass && { cCode: productClass.cCode, cName: productClass.cName },
    iRate: FloatCalc.divide(percent, 100),
    dUpdateTime: terms.since,
    oUser: { fullName: terms.author },
    cMemo: terms.memo,
  };
}

export const endpoints: Endpoint[] = [
  post<ListRequest>(router.HTTP_PRODUCT_GETPRODUCTPRICES, ({ body, ...asked }) => {
    // The result isn't used, so a refusal can only come as an exception; that is why this stands
    // before any row is built.
    checkRight(asked.asker, 'manager', 'productPriceShow');
    const rows = allGoods(asked)
      .flatMap((offer) => pricesOf(offer))
      .map((row) => ({ ...row, startDate: listedSince }));
    return select(rows, body, { productName: nameAndCode, conditionDate: 'startDate' });
  }),

  post<ListRequest>(router.HTTP_PRODUCT_GETCUSTOMERPRODUCTPRICES, ({ body, ...asked }) => {
    const { account } = asked.asker;
    checkRight(asked.asker, 'manager', 'agnPriceShow');
    const goods = allGoods(asked);
    // One row for each combination of terms, matching product, SKU and quantity step: terms that
    // hold for two products with one SKU and two steps each give four rows.
    const rows = termsOf(account.user.corpId).prices.flatMap((terms) =>
      goods
        .filter(({ article }) => holdsFor(terms, article))
        .flatMap((offer) => pricesOf(offer, terms.percent))
        .map((row) => ({
          ...row,
          type: terms.dimension.value,
          refObj: { name: terms.name },
          startDate: dayOf(terms.since),
          endDate: terms.until,
        })),
    );
    return select(rows, body, {
      productCode: nameAndCode,
      'agent.name': ({ refObj }) => refObj.name,
      conditionDate: 'startDate',
    });
  }),

  get(router.HTTP_PRODUCT_GETRATESBYSEARCH, ({ query, ...asked }) => {
    checkRight(asked.asker, 'manager', 'agentSalesShow');
    const { type, isProductClass, agentKeyWord = '', classKeyWord = '', pageIndex, pageSize } = query;
    // The query holds text, so type is made a number before it is compared. A keyword left out is
    // the empty string, which every name includes, and so it filters nothing.
    const found = termsOf(asked.asker.account.user.corpId)
      .discounts.filter(({ dimension }) => dimension.value === Number(type))
      .filter(({ isForProduct }) => isForProduct === (isProductClass === '1'))
      .filter(({ name, goods }) => name.includes(agentKeyWord) && goods.includes(classKeyWord));
    const pager = { pageIndex: Number(pageIndex), pageSize: Number(pageSize) };
    const { content, totalElements } = select(found, { pager });
    // Only the rows of this page go through toRate, because each of them costs lookups in
    // customers, offers and classes.
    return { data: content.map((terms) => toRate(asked, terms)), totalCount: totalElements };
  }),

  get(router.HTTP_PRODUCT_GETCUSTOMERJUSTIFYTYPE, () => dimensions.map(({ value, cName }) => ({ value, cName }))),
];
