import Big from 'big.js';
import { FloatCalc, sum } from '../../../records/decimal';
import type { OrderDetail, OrderProductApportion } from '../../../records/order';
import { type Currency, unitPreciseCalc } from '../../../records/unit';
import type { Goods } from '../../goods/discounts';
import type { Presale } from '../../goods/promotionSeed';
import type { Customer, Shop } from '../../people/company';
import { completeLine, offerOf } from './lines';

/** What can be taken off the worth of goods. */
type Discount = 'promotion' | 'coupon' | 'points' | 'special' | 'rebate';

const nothing: Record<Discount, number> = { promotion: 0, coupon: 0, points: 0, special: 0, rebate: 0 };

/** A line, what it is worth at list price, and what is taken off that. */
export interface Account {
  line: OrderDetail;
  goods: Goods;
  worth: number;
  off: Record<Discount, number>;
}

/** What is to pay for a line. */
export const leftOf = ({ worth, off }: Account): number => Number(FloatCalc.sub(worth, sum(Object.values(off))));

/**
 * Splits an amount in proportion to the weights. The parts add up to it, and none exceeds its weight
 * unless the amount exceeds them all.
 */
export function apportion(amount: number, weights: number[], { moneyDigit }: Currency): number[] {
  const total = new Big(sum(weights));
  if (total.eq(0)) return weights.map(() => 0);
  let passed = new Big(0);
  let given = new Big(0);
  return weights.map((weight) => {
    passed = passed.plus(weight);
    const until = passed.times(amount).div(total).round(moneyDigit, Big.roundDown);
    const part = until.minus(given);
    given = until;
    return part.toNumber();
  });
}

/** The lines of an order being priced. Every amount on it is a round one in the order's money. */
export class Bill {
  readonly accounts: Account[] = [];
  readonly currency: Currency;
  /** What one yuan is worth in the order's money. */
  readonly rate: number;

  constructor(
    private readonly customer: Customer,
    { currency, priceRate = 1 }: Shop,
    private readonly presale?: Presale,
  ) {
    this.currency = currency;
    this.rate = priceRate;
  }

  money(amount: number): number {
    const { moneyDigit, moneyRount } = this.currency;
    return Number(unitPreciseCalc(amount, moneyDigit, moneyRount));
  }

  add(line: OrderDetail): Account {
    const offer = offerOf(this.customer, line);
    const complete = completeLine(line, offer, this.presale?.holdsFor(offer.article) ? this.presale : undefined);
    const sku = offer.article.lsProductSkus.find(({ id }) => id === complete.iSKUId)!;
    const goods = { ...offer, sku, quantity: Number(complete.iQuantity), price: Number(complete.fSalePrice) };
    const worth = this.money(FloatCalc.mult(goods.price, goods.quantity));
    const account = { line: complete, goods, worth, off: { ...nothing } };
    this.accounts.push(account);
    return account;
  }

  /** Adds a line that costs nothing: all of it is taken off. */
  addFree(line: OrderDetail, discount: Discount): Account {
    const account = this.add(line);
    account.off[discount] = account.worth;
    return account;
  }

  /** Sells a line at another price than that of the list. */
  sellAt(account: Account, price: number): void {
    const amount = this.money(FloatCalc.mult(this.money(price), account.goods.quantity));
    account.off.promotion = Number(FloatCalc.sub(account.worth, amount));
  }

  /** Takes an amount off some lines, each by its share in what is left of them. */
  takeOff(accounts: Account[], discount: Discount, amount: number): void {
    const parts = apportion(amount, accounts.map(leftOf), this.currency);
    for (const [index, { off }] of accounts.entries()) off[discount] = FloatCalc.add(off[discount], parts[index]!);
  }

  total(discount: Discount): number {
    return sum(this.accounts.map(({ off }) => off[discount]));
  }

  /** The lines with their amounts. */
  details(): OrderDetail[] {
    return this.accounts.map((account) => {
      const { line, worth, off } = account;
      const { cOrderProductType } = line;
      const share = (
        cApportionType: string,
        cApportionName: string,
        fApportionMoney: number,
      ): OrderProductApportion[] =>
        fApportionMoney ? [{ cApportionType, cApportionName, cOrderProductType, fApportionMoney }] : [];
      const amount = leftOf(account);
      return {
        ...line,
        // What was typed for the whole line has no end by the piece.
        fTransactionPrice: off.special ? amount / Number(line.iQuantity) : this.money(amount / Number(line.iQuantity)),
        fSalePayMoney: amount,
        fSaleCost: cOrderProductType === 'REBATE' ? worth : undefined,
        fPromotionMoney: off.promotion,
        fParticularlyMoney: off.special,
        fPointsMoney: off.points,
        oOrderProductApportions: [
          ...share('PARTICULARLY', '特殊优惠', off.special),
          ...share('REBATE', '返利优惠', off.rebate),
          ...share('COUPON', '优惠券', off.coupon),
        ],
      };
    });
  }
}
