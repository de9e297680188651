/*
 * Checks that changes laid over a customer's record alter just the fields concerned, with an
 * emptied tax number and an emptied street treated differently.
 */
import { expect, test } from 'vitest';
import type { CustomerRecord } from '../../../records/customerRecord';
import { changedRecord, changesOf } from './customerChanges';

const record: CustomerRecord = {
  id: 2001,
  code: 'KH2001',
  name: '百味源',
  taxNo: '91330600',
  settlementWayId: 1,
  settlementWay: { name: '现金结算' },
  shippingChoice: { name: '送货上门' },
  address: { country: '中国', province: '浙江省', city: '绍兴市', area: '柯桥区', address: '轻纺城大道288号' },
  businessLicences: [{ id: 7, url: '/files/a.jpg' }],
  outSysKey: 'ERP-1',
};

test('only what was changed differs from what was read', () => {
  const changes = {
    ...changesOf(record),
    taxNo: '',
    address: '',
    settlementWay: { id: 3, name: '月结' },
    region: { names: ['浙江省', '杭州市', '西湖区'] },
  };
  // Both objects are taken out because a saved record names a way by its id. No shippingChoiceId
  // is expected, as none was chosen, and taxNo stays 91330600 although it was emptied.
  const { settlementWay, shippingChoice, ...untouched } = record;
  expect(changedRecord(record, changes)).toEqual({
    ...untouched,
    settlementWayId: 3,
    address: { country: '中国', province: '浙江省', city: '杭州市', area: '西湖区', address: '', zipCode: '' },
  });
});
