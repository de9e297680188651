import { router } from '../../app/router';
import { type Call, type Endpoint, get, post } from '../endpoints';
import { customersOf } from '../people/customers';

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
    const deliveries = call.world.deliveries.filter(
      ({ id, iAgentId }) => call.body.ids.includes(id) && agentIds.includes(iAgentId),
    );
    return {
      deliveryPrintHeader: deliveries.map(({ id, cDeliveryNo, cOrderNo, oAgent, dSendDate, fRealMoney }) => ({
        iDeliveryId: id,
        cDeliveryNo,
        cOrderNo,
        cAgentName: oAgent.cName,
        dSendDate,
        fRealMoney,
      })),
      deliveryPrintBody: deliveries.flatMap(({ id, oDeliveryDetails }) =>
        oDeliveryDetails.map(({ cProductName, cProductUnitName, iSendQuantity, fSalePayMoney }) => ({
          iDeliveryId: id,
          cProductName,
          cProductUnitName,
          iSendQuantity,
          fSalePayMoney,
        })),
      ),
    };
  }),

  post(router.HTTP_DELIVERY_GETPRINTMETA, ({ body }: Call<{ tplPk: string; modelPk: string }>) => ({
    tplMeta: JSON.stringify({ id: body.tplPk }),
    tplDataSource: JSON.stringify({ id: body.modelPk }),
  })),

  post(router.HTTP_DELIVERY_PRINTRECORD, ({ world, body }: Call<string[]>) => {
    world.printing.printed.push(...body);
  }),
];
