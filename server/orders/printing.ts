/*
 * Serves the printing of delivery receipts: the list of templates, the data to print, the layout,
 * and a record of what was printed. The endpoints share world.printing. A client picks a
 * pk_print_template from the list and sends it back as tplPk to get the layout.
 */
import { router } from '../../app/router';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { customersOf } from '../people/customers';
import { dataSource, receiptTemplate } from './receiptTemplates';

const template = (templatecode: string, templatename: string, isAppDefault: boolean) => ({
  templatecode,
  templatename,
  isAppDefault,
  pk_print_template: `tpl-${templatecode}`,
  pk_bo: 'delivery',
});

export const seed = () => ({
  templates: [template('RECEIPT58', '发货小票（58毫米）', true), template('RECEIPT80', '发货小票（80毫米）', false)],
  /** The deliveries that were printed, by number. */
  printed: [] as string[],
});

export const endpoints: Endpoint[] = [
  get(router.HTTP_DELIVERY_DELIVERYPRINTHEADER, ({ world }) => world.printing.templates),

  post(router.HTTP_DELIVERY_GETPRINTDATA, (call: Call<{ ids: number[] }>) => {
    const agentIds = customersOf(call).map(({ agentId }) => agentId);
    // Ids that are unknown or belong to customers outside customersOf are left out without an
    // error. The result follows the order of the stored deliveries, not that of the ids asked for.
    const deliveries = call.world.deliveries.filter(
      ({ id, iAgentId }) => call.body.ids.includes(id) && agentIds.includes(iAgentId),
    );
    // Header and body are flat lists joined by iDeliveryId. Money becomes text with two decimals,
    // so 5 is sent as "5.00".
    return {
      deliveryPrintHeader: deliveries.map(({ id, cDeliveryNo, cOrderNo, oAgent, dSendDate, fRealMoney }) => ({
        iDeliveryId: id,
        cDeliveryNo,
        cOrderNo,
        cAgentName: oAgent.cName,
        dSendDate,
        fRealMoney: Number(fRealMoney).toFixed(2),
      })),
      deliveryPrintBody: deliveries.flatMap(({ id, oDeliveryDetails }) =>
        oDeliveryDetails.map(({ cProductName, cProductUnitName, iSendQuantity, fSalePayMoney }) => ({
          iDeliveryId: id,
          cProductName,
          cProductUnitName,
          iSendQuantity,
          fSalePayMoney: Number(fSalePayMoney).toFixed(2),
        })),
      ),
    };
  }),

  post(router.HTTP_DELIVERY_GETPRINTMETA, ({ world, body }: Call<{ tplPk: string; modelPk: string }>) => {
    const chosen = world.printing.templates.find(({ pk_print_template }) => pk_print_template === body.tplPk);
    if (!chosen) throw refuse('打印模版不存在');
    // Any template other than RECEIPT80 gets the narrow layout.
    const template = chosen.templatecode === 'RECEIPT80' ? receiptTemplate(8, 7) : receiptTemplate(5.8, 5);
    return { tplMeta: JSON.stringify(template), tplDataSource: JSON.stringify(dataSource) };
  }),

  post(router.HTTP_DELIVERY_PRINTRECORD, ({ world, body }: Call<string[]>) => {
    // Numbers are appended as they come, so a delivery printed twice is listed twice.
    world.printing.printed.push(...body);
  }),
];
