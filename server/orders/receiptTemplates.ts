/** A list, as the designer of templates keeps it: a record with the keys "0", "1" … */
const collection = <Entry>(entries: Entry[]): Record<string, Entry> => Object.fromEntries(entries.entries());

/**
 * The name of a field is its key in the data, and the alias is what a marker uses: {发货单.单号} reads
 * cDeliveryNo of deliveryPrintHeader. Renaming an alias means changing the markers below too.
 */
const source = (Name: string, Alias: string, fields: Record<string, string>) => ({
  Name,
  Alias,
  NameInSource: Name,
  FullName: `deliveryPrint.${Name}`,
  Columns: collection(Object.entries(fields).map(([field, alias]) => ({ Name: field, Alias: alias }))),
});

const header = source('deliveryPrintHeader', '发货单', {
  cDeliveryNo: '单号',
  cOrderNo: '订单号',
  cAgentName: '客户',
  dSendDate: '发货时间',
  fRealMoney: '合计',
});

const body = source('deliveryPrintBody', '发货明细', {
  cProductName: '商品',
  cProductUnitName: '单位',
  iSendQuantity: '数量',
  fSalePayMoney: '金额',
});

/** What the markers of the templates mean in the data of a delivery. */
export const dataSource = { DataSources: collection([header, body]) };

/** Texts by the place where each begins. */
type Line = Record<number, string>;

/** A receipt on paper of this width, printed that far from its left edge. */
export function receiptTemplate(PageWidth: number, printed: number) {
  const components: object[] = [];
  let end = 0;
  // Stacks a component under the previous ones. The component is spread last, so one that brings
  // its own rectangle keeps it.
  const place = (height: number, component: object) => {
    components.push({ ClientRectangle: [0, end, printed, height].join(), ...component });
    end += height;
  };

  // A line is a twentieth of its font size high: size 10 gives 0.5, so two lines make a band of 1.
  function band(lines: Line[], size = 10, list?: string) {
    const height = size / 20;
    const cells = lines.flatMap((line, row) =>
      Object.entries(line).map(([left, Value], index, all) => {
        // A cell reaches to where the next begins, the last one to the printed edge. Fractional
        // keys keep the order in which they were written, so columns have to be listed from left
        // to right.
        const width = Number(all[index + 1]?.[0] ?? printed) - Number(left);
        const ClientRectangle = [left, row * height, width, height].join();
        return { Ident: 'VokText', ClientRectangle, Font: `sans-serif;${size}`, Text: { Value } };
      }),
    );
    place(lines.length * height, { Ident: 'VokBand', DataName: list, Components: collection(cells) });
  }

  const rule = () => band([{ 0: '-'.repeat(50) }], 7);
  // For a printed width of 10 the columns begin at 3, 5 and 7.
  const [second, third, last] = [0.3, 0.5, 0.7].map((part) => part * printed) as [number, number, number];

  band([{ 0: '发货小票' }], 14);
  band(['单号', '订单号', '客户', '发货时间'].map((name) => ({ 0: name, [second]: `{发货单.${name}}` })));
  rule();
  band([{ 0: '商品' }, { [second]: '数量', [last]: '金额' }]);
  rule();
  const quantity = { [second]: '{发货明细.数量}', [third]: '{发货明细.单位}', [last]: '{发货明细.金额}' };
  // The only band bound to a list; its markers refer to the delivery's lines.
  band([{ 0: '{发货明细.商品}' }, quantity], 10, 'deliveryPrintBody');
  rule();
  band([{ 0: '合计', [last]: '{发货单.合计}' }], 11);
  // The code is centred: 7 printed leaves 2.5 on either side. Its rectangle is built before place
  // moves end on, so it sits at the top of its space.
  place(2.2, {
    Ident: 'VokBarCode',
    ClientRectangle: [(printed - 2) / 2, end, 2, 2].join(),
    Code: { Value: '{发货单.单号}' },
    BarCodeType: { Ident: 'VokQRCodeBarCodeType' },
  });
  band([{ 0: '当前时间' }], 9);
  return { tempContent: { Pages: collection([{ PageWidth, Components: collection(components) }]) } };
}
