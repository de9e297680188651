/*
 * Follows a delivery from loading to sending: it is opened with the tenant's field definitions,
 * checked for missing values, changed line by line and turned into what the server takes. The
 * tests share one set of definitions and one loaded delivery, of which each overrides what it
 * needs.
 */
import { expect, test } from 'vitest';
import { type FieldDefinition, fieldType } from '../../records/defines';
import type { Delivery } from '../../records/delivery';
import { defineProblems, takeLineValues } from './deliveryDefines';
import { changeLine, openDelivery, toSend } from './deliveryDraft';

/** The server says no more of them. */
const field = (name: string, rest: Partial<FieldDefinition> = {}) =>
  ({ name, showCaption: `${name}?`, enableType: 1, ...rest }) as FieldDefinition;

/**
 * `old` is required but not enabled, and `press` is a button; neither may get a value or be
 * reported as missing. Both kinds of `requiredType` used here, 1 and 2, make a field required.
 */
const definitions = {
  header: [
    field('dock', { requiredType: 2 }),
    field('way', { defaultValue: '自提' }),
    field('old', { requiredType: 1, enableType: 0 }),
  ],
  body: [field('batch', { requiredType: 1 }), field('press', { fieldType: fieldType.button, requiredType: 1 })],
};

/**
 * The first line has a quantity but no key, the second has a key but sends nothing. That covers
 * both ways of getting a key and both outcomes of the check on lines.
 */
const loaded = (rest: Partial<Delivery> = {}) =>
  ({
    cDeliveryNo: 'FHDD-1',
    fTotalMoney: 10,
    fReight: 7,
    oOrder: {},
    oDeliveryDetails: [
      {
        iSKUId: 1,
        iSendQuantity: 2,
        oSKU: {},
        oOrderDetail: {},
        iStockId: 5,
        oStock: { cName: '一号仓' },
      },
      { iSKUId: 2, iSendQuantity: 0, oSKU: {}, idKey: 'kept' },
    ],
    ...rest,
  }) as unknown as Delivery;

test('every line gets a key of its own, and values of the tenant’s fields', () => {
  const { oDeliveryDefine, oDeliveryDetails } = openDelivery(loaded(), definitions, false).delivery;
  const [first, second] = oDeliveryDetails;
  expect(second!.idKey).toBe('kept');
  expect(first!.idKey).toMatch(/./);
  expect(first!.oDeliveryDetailDefine).toEqual({
    batch: '',
    idKey: first!.idKey,
    iSKUId: 1,
    iStockId: 5,
    stock: { id: 5, name: '一号仓' },
  });
  expect(oDeliveryDefine).toEqual({ dock: '', way: '自提' });
  const fresh = openDelivery(loaded({ cDeliveryNo: undefined }), definitions, false).delivery.oDeliveryDetails;
  // Without a delivery number the key that came along is replaced, so it must be filled and not
  // begin with the old one.
  expect(fresh[1]!.idKey).toMatch(/^(?!kept)./);
  // A delivery that has been saved without a value keeps it so.
  const saved = openDelivery(loaded({ oDeliveryDefine: { dock: '3' } }), definitions, false);
  // `way` stays empty although it has a default: that applies only where the delivery has no
  // values at all, as in the first case above.
  expect(saved.delivery.oDeliveryDefine).toEqual({ dock: '3', way: '' });
});

test('what is required is asked of the delivery and of the lines that are sent', () => {
  const draft = openDelivery(loaded(), definitions, false);
  const problems = () => defineProblems(draft.delivery, definitions);
  expect(problems()).toEqual(['表头自定义项【dock?】不能为空！', '表体自定义项【batch?】不能为空！']);
  // The quantity is text, as a field gives it, and still counts as zero. The line is no longer
  // asked for `batch`, while the delivery's own `dock` is still missing.
  changeLine(draft, draft.delivery.oDeliveryDetails[0]!.idKey, (line) => ({ ...line, iSendQuantity: '0' }));
  expect(problems()).toEqual(['表头自定义项【dock?】不能为空！']);
});

test('the server gets back what it has said, with the other warehouse and without its own copies', () => {
  const oCorpLogistics = { id: 802, cFullName: '浙东快运' };
  const draft = openDelivery(loaded({ oCorpLogistics }), definitions, false);
  // The ids are text here and become numbers on the line itself; the entered values are kept as
  // they are.
  const entered = { idKey: 'kept', batch: 'A1', iStockId: '6', stock: { id: '6', name: '二号仓' } };
  changeLine(draft, 'kept', (line) => takeLineValues(line, entered));
  const sent = toSend(draft) as Delivery;
  // With `hasFreight` false the loaded 7 goes back unchanged but isn't added to the amount to pay,
  // which remains 10.
  expect(sent).toMatchObject({ fReight: 7, fRealMoney: 10, iLogisticWayId: 802, iLogisticWayName: '浙东快运' });
  expect(sent).not.toHaveProperty('oOrder');
  expect(sent.oDeliveryDetails[0]).not.toHaveProperty('oSKU');
  expect(sent.oDeliveryDetails[1]).toMatchObject({ iStockId: 6, oDeliveryDetailDefine: entered });
});
