/*
 * Keeps the definitions of the extra fields that documents carry, and answers with them in the
 * form that each kind of document is told. The lists below are sorted by archive type in seed, and
 * the endpoints read them from the world, fieldsOf pairing those of a header with those of its
 * lines. Fields of the outside type name a page that outsidePage serves here too: it receives a
 * record by message, and sends the record or a part of it back with the user's choice filled in.
 * Two further endpoints tell of the asker's company and its units.
 */
import { html, raw } from 'hono/html';
import { router } from '../../app/router';
import { archive, type FieldDefinition, fieldType } from '../../records/defines';
import { type Call, type Endpoint, get, open, post, refuse } from '../endpoints';

/**
 * Starts from an optional field that is switched on and can be edited. Whatever rest names wins
 * over these defaults, and the name doubles as the field name.
 */
const field = (
  name: string,
  showCaption: string,
  type: number,
  rest: Partial<FieldDefinition> = {},
): FieldDefinition => ({
  name,
  fieldName: name,
  showCaption,
  fieldType: type,
  requiredType: 0,
  enableType: 1,
  isCanOprate: true,
  readOnly: false,
  ...rest,
});

const TEXT = 1;

const transport = [
  { code: '01', value: '送货上门' },
  { code: '02', value: '物流专线（到站自提）' },
  { code: '', value: '客户自提' },
];

/**
 * The positions count, because deliveries take define2 to define6 out of this list by index. A
 * field put in before them would shift what deliveries show. The default of define3 repeats the
 * value of an entry in transport and not its code, so the two texts must stay the same.
 */
const ofHeaders = [
  field('define1', '客户采购单号', TEXT, { maxLength: 20 }),
  field('define2', '期望送达日期', fieldType.date),
  field('define3', '运输方式', fieldType.choice, {
    requiredType: 1,
    defaultValue: '送货上门',
    defineArchives: transport,
  }),
  field('define4', '随货托盘数', fieldType.integer, { maxLength: 4 }),
  field('define5', '预估体积（立方米）', fieldType.decimal, { numPoint: 2, maxLength: 8 }),
  field('define6', '卸货码头与夜间收货注意事项说明', TEXT, { maxLength: 100 }),
  field('define7', '采购合同', fieldType.file),
  field('define8', '报名促销活动', fieldType.outside, { outerDataUrl: 'outside/campaigns' }),
  field('define9', '结算周期', TEXT, { isCanOprate: false, defaultValue: '月结30天' }),
  field('define10', '信用等级', TEXT, { readOnly: true, defaultValue: 'A级' }),
  field('define11', '内部审批意见', TEXT, { enableType: 2 }),
  field('define12', '预估箱数', TEXT, { isCanOprate: false, formulaFieldName: 'define12', isFoot: true }),
];

/**
 * Used whole for the lines of orders and of deliveries, while returns take only the first two, so
 * a new field belongs at the end.
 */
const ofLines = [
  field('define21', '瓶身刻字', TEXT, { maxLength: 12 }),
  field('define22', '赠品数量', fieldType.integer, { maxLength: 3 }),
  field('define23', '生产批次要求', fieldType.choice, {
    defineArchives: [
      { code: 'A', value: '三个月内' },
      { code: 'B', value: '半年内' },
    ],
  }),
];

/**
 * As with the transport above, the default names an entry by its value.
 */
const ofPayments = [
  field('define61', '付款用途', fieldType.choice, {
    defaultValue: '货款',
    defineArchives: [
      { code: '01', value: '货款' },
      { code: '02', value: '保证金' },
      { code: '', value: '其他' },
    ],
  }),
  field('define62', '银行回单号', TEXT, { requiredType: 3, maxLength: 30 }),
  field('define63', '财务内部备注', TEXT, { enableType: 2 }),
];

/**
 * The page behind define45 answers with a record that names this very field, so renaming it here
 * means changing the script at the end as well.
 */
const ofCustomers = [
  field('define41', '合作模式', fieldType.choice, {
    isFilter: true,
    requiredType: 2,
    defineArchives: [
      { code: '01', value: '经销' },
      { code: '02', value: '代销' },
    ],
  }),
  field('define42', '合同到期日', fieldType.date, { isFilter: true }),
  field('define43', '门店招牌', TEXT, { isFilter: true, maxLength: 30 }),
  field('define44', '冷柜数量', fieldType.integer, { maxLength: 3 }),
  field('define45', '征信评级', fieldType.outside, { outerDataUrl: 'outside/ratings' }),
  field('define46', '建档方式', TEXT, { isCanOprate: false, defaultValue: '手机端' }),
];

/**
 * Several archive types share the same field objects, as slice copies the list but not its
 * entries. Changing a definition in place for orders would therefore change it for deliveries too.
 */
export const seed = () => ({
  /** The fields that the tenants have defined, by archive type. */
  definitions: {
    [archive.customer]: ofCustomers,
    [archive.orderHeader]: ofHeaders,
    [archive.orderLine]: ofLines,
    [archive.deliveryHeader]: ofHeaders.slice(1, 6),
    [archive.deliveryLine]: ofLines,
    [archive.payment]: ofPayments,
    [archive.returnHeader]: [field('define31', '退货原因', TEXT, { requiredType: 1, maxLength: 50 })],
    [archive.returnLine]: ofLines.slice(0, 2),
  } as Record<string, FieldDefinition[]>,
});

/**
 * Undefined when no company has the corpId of the asker's account, which both callers allow for.
 */
const companyOf = ({ world, asker }: Call<unknown>) =>
  world.company.companies.find(({ corpId }) => corpId === asker.account.user.corpId);

/** All that orders are told of a field. */
const ofOrder = (definition: FieldDefinition) => {
  // The properties are picked by name, so one that is added to a definition reaches orders only
  // when it is named here as well.
  const { id, name, showCaption, fieldType: type, defaultValue, enableType, requiredType } = definition;
  const { platForm, outerDataUrl, formulaFieldName, isFoot } = definition;
  return {
    ...{ id, name, showCaption, fieldType: type, defaultValue, enableType, requiredType },
    ...{ platForm, outerDataUrl, formulaFieldName, isFoot },
  };
};

/** All that deliveries are told of a field. */
const ofDelivery = ({ name, showCaption, defaultValue, enableType, requiredType }: FieldDefinition) => ({
  name,
  showCaption,
  defaultValue,
  enableType,
  requiredType,
});

/** Answers with the fields of a document and those of its lines. */
const fieldsOf = (
  path: string,
  ofHeader: number,
  ofLine: number,
  told: (definition: FieldDefinition) => object = (definition) => definition,
): Endpoint =>
  get(path, ({ world: { documents } }) => ({
    header: documents.definitions[ofHeader]?.map(told),
    body: documents.definitions[ofLine]?.map(told),
  }));

/** A page of the tenant's own: it is told a record and answers with what the user chose. */
const outsidePage = (path: string, choices: string[], answer: string): Endpoint =>
  open.get(
    path,
    async () =>
      new Response(
        String(
          await html`<!doctype html>
          <meta charset="utf-8" /><meta name="viewport" content="width=device-width" />
          <style>body { font: 16px sans-serif } button { width: 100%; padding: 12px; margin: 8px 0 }</style>
          ${choices.map((text) => html`<button>${text}</button>`)}
          <script>
            const answer = ${raw(answer)};
            addEventListener('message', ({ data, origin, source }) => {
              onclick = ({ target }) => {
                if (target.localName === 'button') source.postMessage(answer(data, target.textContent), origin);
              };
            });
          </script>`,
        ),
        { headers: { 'content-type': 'text/html' } },
      ),
  );

/**
 * An archive type without definitions gets an empty list from the first endpoint, while fieldsOf
 * leaves its part undefined. Returns are told whole definitions, since no function is passed to
 * pick from them. The paths of the outside pages must match the outerDataUrl of their fields. Such
 * a page does nothing on a click until it has received a message, and then replies to that sender.
 * For campaigns the index tells where the choice goes: without one it is the order's header, with
 * 2 it is the third line.
 */
export const endpoints: Endpoint[] = [
  get(router.HTTP_ORDER_GETDEFINES, ({ world }, archiveType) => world.documents.definitions[archiveType] ?? []),

  fieldsOf(router.HTTP_ORDER_GETORDERDEFINES, archive.orderHeader, archive.orderLine, ofOrder),
  fieldsOf(router.HTTP_DELIVERY_GETDELIVERYDEFINES, archive.deliveryHeader, archive.deliveryLine, ofDelivery),
  fieldsOf(router.HTTP_SALERETURN_DEFINES, archive.returnHeader, archive.returnLine),

  post(router.HTTP_COMMON_DEFINEBUTTONLINK, ({ world: { documents } }, id) => {
    const button = documents.definitions[archive.orderHeader]?.find((definition) => definition.id === Number(id));
    if (!button) throw refuse('按钮不存在');
    return `${button.showCaption}：已受理`;
  }),

  get(router.HTTP_ORGANIZATION_ISMANYORGAN, (call) => (companyOf(call)?.bizMode ?? 1) > 2),

  get(router.HTTP_ORGANIZATION_GETORGANIZEPAGE, (call) => {
    // A unit without an organization name goes by its bizName. Without a company, the content and
    // its count are both undefined.
    const content = companyOf(call)?.units.map(({ saleOrgId, orgName, bizName }) => ({
      id: saleOrgId,
      saleorgName: orgName ?? bizName,
    }));
    return { content, totalElements: content?.length };
  }),

  outsidePage(
    'outside/campaigns',
    ['年货节满赠', '春季新品试销'],
    `({ data: order, index }, text) => {
      const values = index === undefined ? order.oOrderDefine : order.oOrderDetails[index].oOrderDetailDefine;
      values.define8 = text;
      return order;
    }`,
  ),
  outsidePage('outside/ratings', ['AAA', 'AA', 'A'], '(_, text) => ({ agentDefine: { define45: text } })'),
];
