/*
 * Checks what becomes of one address in several texts: the line its owner reads, the part an order
 * gets when it is tapped, marked or new, and the comparison between an order and the address. The
 * table gives each row a finished part and expects the shared receiver fields plus the text and
 * dial code named in the row.
 */
import { expect, test } from 'vitest';
import { isUpToDate, markedAddress, newAddress, shownAddress, tappedAddress } from './addressTexts';

const address = {
  id: 9001,
  agentId: 2001,
  receiver: '李大壮',
  mobile: '13600000002',
  country: '中国',
  province: '浙江省',
  city: '绍兴市',
  area: '柯桥区',
  address: '笛扬路1366号',
};
/**
 * The fixture has no zip code, and a missing one reaches the order as ''.
 */
const receiver = { iReceiveId: 9001, cReceiver: '李大壮', cReceiveMobile: '13600000002', cReceiveZipCode: '' };
/**
 * Without a country, newAddress puts 中国 in its place.
 */
const without = { ...address, country: undefined };
const abroad = { ...address, country: '印度尼西亚', province: '雅加达', city: '南雅加达', area: 'Kebayoran Baru' };

test('an address is shown without gaps', () => {
  expect(shownAddress({ ...without, zipCode: '312030' })).toBe('浙江省 绍兴市 柯桥区 笛扬路1366号 312030');
});

// The blanks are what differs: a tapped address joins its region with one, a marked one with two,
// and both set the street right after the county. A new one puts a blank before the street too.
test.each([
  ['tapped', tappedAddress(address), '中国 浙江省 绍兴市 柯桥区笛扬路1366号', '86'],
  [
    'tapped, with a code',
    tappedAddress({ ...abroad, countryCode: '62' }),
    '印度尼西亚 雅加达 南雅加达 Kebayoran Baru笛扬路1366号',
    '62',
  ],
  ['tapped, without a street', tappedAddress({ ...address, address: undefined }), '中国 浙江省 绍兴市 柯桥区', '86'],
  ['marked', markedAddress({ ...address, countryCode: '852' }), '中国  浙江省  绍兴市  柯桥区笛扬路1366号', '852'],
  ['new', newAddress(without, false), '中国 浙江省 绍兴市 柯桥区 笛扬路1366号', '86'],
  ['new, without a county', newAddress({ ...address, area: '' }, false), '中国 浙江省 绍兴市 笛扬路1366号', '86'],
  ['new, abroad', newAddress(abroad, false), '印度尼西亚 雅加达 南雅加达 Kebayoran Baru 笛扬路1366号', '86'],
  ['new, in several languages', newAddress(address, true), '浙江省 绍兴市 柯桥区 笛扬路1366号', '86'],
])('an order gets the %s address', (_, part, cReceiveAddress, receiveCountryCode) => {
  expect(part).toEqual({ ...receiver, cReceiveAddress, receiveCountryCode });
});

test('an order has an address as it is now, however it is spaced; not once something in it was corrected', () => {
  // The missing dial code counts as 86, and single blanks equal the double ones of markedAddress
  // because all blanks are removed before comparing.
  const inOrder = { ...tappedAddress(address), receiveCountryCode: undefined };
  const changes = [{}, { address: '笛扬路1366号东门' }, { mobile: '13600000003' }, { zipCode: '312030' }];
  expect(changes.map((change) => isUpToDate(inOrder, { ...address, ...change }))).toEqual([true, false, false, false]);
});
