/*
 * Checks how a draft becomes a saved product, which missing field is reported first and how typed
 * numbers are rounded.
 */
import { describe, expect, test } from 'vitest';
import { emptyDraft, type ProductDraft, problemOf, rounded, toProduct } from './productDraft';

/**
 * Imitates the tree's answer: JSON with the chosen classes keyed by id.
 */
const classes = (...ids: number[]) => ({
  name: '',
  data: JSON.stringify(Object.fromEntries(ids.map((id) => [id, { id, name: `类${id}`, depth: 3, status: 1 }]))),
});
/**
 * The answer for no class still has an entry, but its id is null, so classesIn filters it out.
 */
const none = { name: '', data: '{"NaN":{"id":null,"name":"","depth":null,"status":null}}' };

/**
 * Holds just enough to pass problemOf where no organisation is asked for; the other tests build on
 * it.
 */
const least: ProductDraft = {
  ...emptyDraft(),
  cCode: '00710',
  cName: '桂花米酒',
  productClass: classes(7),
  unit: { id: 4, text: '瓶' },
};

describe('a product is saved', () => {
  test('without what has no value', () => {
    // Empty texts, numbers and secondary classes vanish, while the parameter and SKU lists stay as
    // empty arrays because toProduct sets them outside filled.
    expect(toProduct({ ...least, secondaryClasses: none }, 0)).toEqual({
      iStatus: 0,
      cCode: '00710',
      cName: '桂花米酒',
      oProductClass: { id: 7, iStatus: 1 },
      oUnit: { id: 4 },
      bRecommended: false,
      lsProductParameters: [],
      lsProductSkus: [],
    });
  });

  test('with all that was entered', () => {
    const file = { cFileName: 'a1.pdf', cOriginalName: '合同.PDF', cFolder: 'orderattm', cUrl: '/files/a1.pdf' };
    const draft: ProductDraft = {
      ...least,
      organisation: { id: 110, text: '杭州总部' },
      secondaryClasses: classes(12, 3),
      template: {
        id: 452,
        cName: '规格',
        lsParamGroups: [
          {
            cName: '基本',
            lsParams: [
              { id: 1, cName: '产地' },
              { id: 2, cName: '保质期' },
            ],
          },
        ],
      },
      parameters: { 2: '12个月' },
      cERPCode: 'ERP-0710',
      titleMemo: '冬酿',
      conversionRate: '12',
      price: '0',
      files: [file],
    };
    // The classes given as 12 and 3 come out as 3 and 12, since integer keys of an object are
    // listed in ascending order. A price of '0' is a non-empty text and is kept as 0, and the
    // parameter without an entry is sent with an empty value.
    expect(toProduct(draft, 1, 9)).toMatchObject({
      iStatus: 1,
      id: 9,
      orgId: 110,
      cERPCode: 'ERP-0710',
      oProductSub: { titleMemo: '冬酿' },
      lsSecondaryClasses: [{ id: 3 }, { id: 12 }],
      iPSPTemplateId: 452,
      lsProductParameters: [
        { id: 1, cParamValue: '' },
        { id: 2, cParamValue: '12个月' },
      ],
      oProductAuxUnit: { iConversionRate: 12 },
      fSalePrice: 0,
      lsAttachments: [{ ...file, fileName: 'a1.pdf', originalName: '合同.PDF', fullUrl: '/files/a1.pdf', type: 'pdf' }],
    });
  });
});

test('a text that the form comes to ask for is saved, too', () => {
  // A key that toProduct does not know falls into its remaining texts and is passed on under the
  // same name.
  const asked = { cOrigin: '绍兴' };
  expect(toProduct({ ...least, ...asked }, 0)).toMatchObject(asked);
});

test('an organisation is asked for where there are several', () => {
  // Only the first gap is reported: an empty draft names the organisation if one is required, and
  // otherwise the code.
  expect(problemOf(emptyDraft(), true)).toBe('所属组织不能为空');
  expect(problemOf(emptyDraft(), false)).toBe('商品编码不能为空');
  expect(problemOf({ ...least, productClass: none }, false)).toBe('商品分类不能为空');
  expect(problemOf(least, false)).toBeUndefined();
});

// At two decimals, type 1 turns 1.239 into 1.23 and type 2 turns 1.231 into 1.24. Without a
// precision the text is unchanged, and an empty text stays empty instead of becoming 0.
test.each([
  ['1.239', 2, 1, '1.23'],
  ['1.231', 2, 2, '1.24'],
  ['12.5', 0, 0, '13'],
  ['12.5', undefined, undefined, '12.5'],
  ['', 2, 0, ''],
])('"%s" with %s decimals, rounded by %s, is "%s"', (text, precision, roundType, expected) => {
  expect(rounded(text, precision, roundType)).toBe(expected);
});
