/*
 * Takes small templates through filling and forming of lines, then checks the texts, the HTML or
 * the plain text that come out. The helpers build components in the shape of a template, and
 * arrange is the path the layout tests share. Paper sizes and the cutting into strips are checked
 * on their own.
 */
import { expect, test, vi } from 'vitest';
import { fillPage } from './fillTemplate';
import { formLines } from './lines';
import { paperFor } from './paper';
import { type Component, textOf } from './template';
import { cutStrips, writeHtml } from './writeHtml';
import { writeText } from './writeText';

/**
 * The entries of an array are pairs of index and item, which gives the keys "0", "1" and so on.
 */
const collection = (entries: object[]) => Object.fromEntries(entries.entries()) as Record<string, Component>;

const cell = (ClientRectangle: string, Value: string, more = {}) => ({ ClientRectangle, Text: { Value }, ...more });

/**
 * A band is repeated when one of its properties has a list's name as its value, whatever that
 * property is called.
 */
const band = (top: number, cells: object[], List?: string) => ({
  ClientRectangle: `0,${top},5,1`,
  Components: collection(cells),
  List,
});

/**
 * 商品 is there twice on purpose: the search stops at Relations, so {明细.商品} leads to "name" and not
 * to "other".
 */
const dataSource = {
  0: { Name: 'header', Alias: '发货单', Columns: { 0: { Name: 'no', Alias: '单号' } } },
  1: {
    Name: 'body',
    Alias: '明细',
    Columns: { 0: { Name: 'name', Alias: '商品' }, 1: { Name: 'count', Alias: '数量' } },
    Relations: { 0: { Name: 'other', Alias: '商品' } },
  },
};

/**
 * The body has one empty row by default, because a marker that names a list without rows throws.
 */
const arrange = (components: object[], body: object[] = [{}]) =>
  formLines(
    fillPage({ PageWidth: 5.8, Components: collection(components) }, dataSource, { header: [{ no: 'FH-1' }], body }),
  );

/**
 * The right cell is given first, to show that lines are sorted by their left side. Its marker has
 * three parts, of which the first is skipped.
 */
const goods = band(2, [cell('2,0,2,1', '{打印.明细.数量}件'), cell('0,0,2,1', '{明细.商品}')], 'body');
/**
 * The name of juice looks like a marker but must be printed as it is, since filled texts are not
 * filled again. A count of 0 is printed, and null leaves the place empty.
 */
const [juice, oil, salt] = [
  { name: '{明细.数量}', count: 2 },
  { name: '油', count: 0 },
  { name: '盐', count: null },
];

// Bands are given out of order in the second case, and their tops decide. In the last one the tops
// are 0.6, 0.8 and 0.85, each compared with the first of its line: 0.2 apart is still the same
// line, 0.25 is not. The difference is rounded before that, as 0.8 - 0.6 comes out slightly above
// 0.2 in floating point.
test.each<[rule: string, components: object[], body: object[], lines: string[]]>([
  ['a list of one row', [goods], [juice], ['{明细.数量}|2件']],
  [
    'a band for each row of a list',
    [goods, band(1, [cell('0,0,5,1', '{发货单.单号}')])],
    [juice, oil, salt],
    ['FH-1', '{明细.数量}|2件', '油|0件', '盐|件'],
  ],
  [
    'a list outside of its band',
    [band(0, [cell('0,0,5,1', '{明细.商品}')]), goods],
    [oil, salt],
    ['油', '油|0件', '盐|件'],
  ],
  [
    'an English marker beside the Chinese one',
    [band(0, [cell('0,0,1,1', '{发货单.单号}'), cell('1,0,1,1', '{header.no}'), cell('2,0,1,1', '{header.memo}')])],
    [oil],
    ['FH-1|FH-1|{header.memo}'],
  ],
  [
    'what nobody knows',
    [band(0, [cell('0,0,1,1', '{发货单.没有}'), cell('1,0,1,1', '{单号}'), cell('2,0,1,1', '共{单号}')])],
    [oil],
    ['|{单号}|共{单号}'],
  ],
  [
    'cells at about the same height',
    [band(0, [cell('3,0.6,1,1', 'b'), cell('0,0.8,1,1', 'a'), cell('0,0.85,1,1', 'c')])],
    [oil],
    ['a|b', 'c'],
  ],
])('%s', (_, components, body, lines) => {
  expect(
    arrange(components, body)
      .flat()
      .map((line) => line.map(textOf).join('|')),
  ).toEqual(lines);
});

/**
 * With 10 pixels to a unit, a cell 1 wide becomes 10px, and the gap between 1 and 1.5 becomes 5px.
 */
const paper = { width: 384, scale: 10, fontScale: 2, isFounPad: false };
/**
 * Gives its arguments back as text, with objects opened into their values, so that the src of a
 * code shows what was asked for.
 */
const drawCode = (...code: unknown[]) =>
  code.flatMap((part) => (typeof part === 'object' ? Object.values(part!) : part)).join(' ');

/**
 * codeOf cuts "Vok" and "BarCodeType" off the kind: VokCode128BarCodeType leaves "code128".
 */
const code = (Value: string | undefined, Ident: string) => ({
  Ident: 'VokBarCode',
  ClientRectangle: '1,0.5,2,3',
  Code: { Value },
  BarCodeType: { Ident },
});

const one = (Value: string) => band(0, [cell('0,0,1,1', Value, { Font: '宋体;9;Bold' })]);
/**
 * A top of -1 puts the title before the bands at 0.
 */
const title = band(-1, [cell('0,0,1,1', '标题')]);
const apart = band(0, [cell('1.5,0,1,1', 'b'), cell('0,0,1,1', 'a')]);
const picture = { Ident: 'VokImage', ClientRectangle: '1,0.5,2,3', Image: 'a"b' };

test.each<[what: string, components: object[], written: string]>([
  ['a title in the middle', [title], 'vertical-align:center;text-align:center">标题<'],
  ['a later line at the left', [title, one('再见')], 'text-align:inherit">再见<'],
  ['a rule at the left', [one('------')], 'text-align:inherit">------<'],
  ['a rule in a low line', [one('------')], 'width:10px;line-height:8px;font-family:宋体;font-size:27px;'],
  ['a row of signs in a low line', [one('……')], 'line-height:8px;'],
  ['five hyphens as a text', [one('-----')], 'width:10px;font-family:宋体;font-size:18px;'],
  ['an empty cell', [one('')], '>&nbsp;</span>'],
  ['markup as a text', [one('<b a="&">')], '>&#60;b a=&#34;&#38;&#34;&#62;</span>'],
  ['the distance between cells', [apart], '"margin:0 0 0 5px;width:10px;vertical-align:center;text-align:inherit">b<'],
  ['a picture', [picture], '<p><img src="a&#34;b" style="width:20px;height:30px;margin:0 5px 0 10px"></p>'],
  ['a QR code', [code('{发货单.单号}', 'VokQRCodeBarCodeType')], 'src="1003 FH-1"'],
  ['a barcode', [code('7', 'VokCode128BarCodeType')], 'src="1002 7 CODE128 24"'],
  ['a code of nothing', [code('', 'VokCode128BarCodeType')], '<span>&nbsp;&nbsp;&nbsp;&nbsp;</span>'],
])('%s', (_, components, written) => {
  expect(writeHtml(arrange(components), paper, drawCode).flat().join('')).toContain(written);
});

test('blanks keep the cells of a text apart', () => {
  // The first two cells touch, so no blanks part them; the third begins half a unit after the
  // second ends.
  const cells = [cell('0,0,1,1', 'a'), cell('1,0,1,1', 'b', { Font: '宋体;9' }), cell('2.5,0,1,1', 'c')];
  const logo = { Ident: 'VokImage', ClientRectangle: '4,0,1,1', Name: 'Logo', Guid: 'g', Image: 'logo.png' };
  // The empty object holds the place of the third cell: the number of attrs must match, but an
  // object may have more than is named here.
  expect(writeText(arrange([band(0, [...cells, logo])]), 5.8)).toMatchObject([
    {
      text: `ab${' '.repeat(7)}c ${' '.repeat(7)}/*[VokLogo]*/ `,
      attrs: [
        { text: 'a', type: 'text' },
        { text: 'b', font: '宋体;9' },
        {},
        { text: '', guid: 'g', image: 'logo.png', type: 'VokImage' },
      ],
    },
  ]);
});

test('the time of printing has two digits everywhere', () => {
  vi.useFakeTimers({ now: new Date(2026, 0, 5, 9, 3, 7) });
  // Blanks are dropped before a text is compared, so the first is known. The time in braces is not
  // one of the two known texts and stays.
  const said = arrange([
    band(0, [cell('0,0,1,1', '当前 时间'), cell('1,0,1,1', '{当前日期}'), cell('2,0,1,1', '{当前时间}')]),
  ]);
  expect(said.flat(2).map(textOf)).toEqual(['2026-01-05  09:03:07', '2026-01-05', '{当前时间}']);
  vi.useRealTimers();
});

/**
 * paperFor reads by position: the size at 0, the dots per inch at 5, and the terminal at 11 and
 * 12.
 */
const profile = (size: string, ...terminal: string[]) =>
  [size, '', '', '', '', 203, '', '', '', '', '', ...terminal].join();

// Pages above 6 units take the wide fits. Above 8 the profile no longer matters for the size: 21 *
// 90 is 1890. Without a profile the scale is 88, and 5 * 88 is 440.
test.each([
  [5.8, profile('5.0', 'SUNMI', 'V2_PRO'), [384, 384 / 5, 2]],
  [8, profile('5.0', 'SUNMI', 'V2'), [384, 384 / 7, 3.6]],
  [5.8, profile('8.0', 'LANDI', 'APOS A8'), [576, 2030 / 25.4, 2.6]],
  [5.8, profile('8.0', 'LANDI', 'C10'), [576, 576 / 5.5, 2.6]],
  [8, profile('8.0', 'X', 'FounPad'), [576, 576 / 8.2, 2]],
  [21, profile('8.0', 'SUNMI', 'V2'), [1890, 88, 2.2]],
  [5, undefined, [440, 88, 2.2]],
])('a page of %d units on paper of %s', (pageWidth, terminal, [width, scale, fontScale]) => {
  const { isFounPad, ...fit } = paperFor(pageWidth, terminal);
  expect(fit).toEqual({ width, scale: expect.closeTo(scale!), fontScale });
  expect(isFounPad).toBe(!!terminal?.endsWith('FounPad'));
});

test('a receipt is cut after its fifth group of lines and then after every fourth', () => {
  // The count is checked before the current group is added to it, so the first cut comes in the
  // fifth group. That group then counts as the first of the next four.
  expect(cutStrips([...'123456789'].map((line) => [line]))).toEqual(['12345', '6789']);
  // The cut falls after the first line of the fifth group, so the group's second line starts a new
  // strip.
  expect(cutStrips([['1'], ['2'], ['3'], ['4'], ['5', '6']])).toEqual(['12345', '6']);
});
