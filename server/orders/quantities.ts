/*
 * Checks the quantities of an order by passing its sold lines to the cart's checkLines and
 * gathering the refusals into one text. Ordinary lines are checked one at a time, those of a
 * package together.
 */
import { router } from '../../app/router';
import type { OrderDetail } from '../../records/order';
import { type Call, type Endpoint, post, Refusal } from '../endpoints';
import { countPackages, findPackage } from '../goods/packages';
import { checkLines, type Wanted } from './cart';

export const seed = () => ({});

const toWanted = ({ bizProductId = 0, iSKUId, iQuantity }: OrderDetail): Wanted => ({
  bizProductId,
  iSKUId,
  iQuantity: Number(iQuantity),
});

/** Says what is wrong with the quantities of an order, in the words of the cart. */
export function quantityProblem(call: Call<unknown>, details: OrderDetail[]): string | undefined {
  const sold = details.filter(({ cOrderProductType }) => cOrderProductType === 'SALE');
  const single = sold.filter(({ iComPreGroupId }) => !iComPreGroupId).map((line) => [toWanted(line)]);
  const packages = [...new Set(sold.flatMap(({ iComPreGroupId }) => iComPreGroupId || []))].map((id) => {
    const own = sold.filter(({ iComPreGroupId }) => iComPreGroupId === id);
    // Counted over all lines of the package, so each of them carries the same number.
    const iGroupQuantity = countPackages(findPackage(id), own);
    return own.map((line) => ({ ...toWanted(line), iComPreGroupId: id, iGroupQuantity }));
  });
  const problems = [...single, ...packages].flatMap((lines) => {
    try {
      checkLines({ ...call, query: {} }, lines);
      return [];
    } catch (error) {
      // A refusal ends the check of its own group only, which adds one message at most; other
      // errors are passed on.
      if (error instanceof Refusal) return [error.message];
      throw error;
    }
  });
  // Equal messages appear once. Without problems the empty text becomes undefined, which the
  // endpoint reports as isQuanExceed false.
  return [...new Set(problems)].join('；') || undefined;
}

export const endpoints: Endpoint[] = [
  post(router.HTTP_ORDER_GETCHECKMINQUANTITY, (call: Call<{ ods: OrderDetail[] }>) => {
    const message = quantityProblem(call, call.body.ods);
    return { isQuanExceed: !!message, message };
  }),
];
