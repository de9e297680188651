/*
 * Checks which entries documentMenus leaves to a dealer and how it reshapes the ones it keeps.
 * Each case of the table starts from a dealer who has all rights, takes something away and lists
 * the codes that must vanish. The last test looks at names, icons and pictures instead.
 */
import { expect, test } from 'vitest';
import { dealerRights } from '../../../server/people/rights';
import { documentMenus } from './documentMenus';

const codes = [
  'salesOrder',
  'deliveryOrder',
  'expenseOrders',
  'saleReturnOrder',
  'refundOrderList',
  'rebateOrderList',
  'coupons',
  'training',
];
const menus = [{ code: 'mobileMyVoucher', name: '', children: codes.map((code) => ({ code, name: `名称 ${code}` })) }];
/**
 * A right taken away has no key at all, as in Dealer.rights, where a right is either true or
 * absent.
 */
const rightsWithout = (...names: string[]) =>
  Object.fromEntries(dealerRights.filter((name) => !names.includes(name)).map((name) => [name, true as const]));
const dealer = { rights: rightsWithout(), isSubAccount: false, hasCoupons: true };

test.each<[string, Partial<typeof dealer>, string[]]>([
  ['who may do all', {}, []],
  [
    'without orders and deliveries',
    { rights: rightsWithout('agentOrderShow', 'agentDeliveryList') },
    codes.slice(0, 2),
  ],
  [
    'without expenses, returns and rebates',
    { rights: rightsWithout('agentExpenseOrderList', 'agentRetunListShow', 'agentReturnAccountShow') },
    ['expenseOrders', 'saleReturnOrder', 'rebateOrderList'],
  ],
  ['of a company with several users', { isSubAccount: true }, ['expenseOrders', 'refundOrderList']],
  ['without coupons', { hasCoupons: false }, ['coupons']],
])('a dealer %s', (_, difference, missing) => {
  // The case replaces only the fields it names. With hasCoupons false, seven of the eight codes
  // remain, in the order of the menu.
  const shown = documentMenus(menus, { ...dealer, ...difference }).map(({ code }) => code);
  expect(shown).toEqual(codes.filter((code) => !missing.includes(code)));
});

test('entries keep their names but one, and pictures that are web addresses', () => {
  const children = [
    { code: 'deliveryOrder', name: '发货单', imgClass: 'icon-truck' },
    { code: 'training', name: '培训', imgClass: 'https://img.example/training.png' },
  ];
  // A class name such as icon-truck is no web address, so imgClass goes. Training has no kind of
  // its own and gets file-text.
  expect(documentMenus([{ code: 'mobileMyVoucher', name: '', children }], dealer)).toMatchObject([
    { name: '收货单', icon: 'truck', imgClass: undefined },
    { name: '培训', icon: 'file-text', imgClass: 'https://img.example/training.png' },
  ]);
  expect(documentMenus([{ code: 'mobileNavigation', name: '' }], dealer)).toEqual([]);
});
