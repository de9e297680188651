/*
 * Sends what a user does with a delivery and reads what screens need to know about it. Audit, its
 * reversal and deletion share one path: a question, an optional check, the request, then a message
 * of success. Their callers get an `Outcome` and decide by it what to do next. Payment sends
 * nothing here but opens a page.
 */
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { open } from '../../app/views';
import { type CustomerInList, customerNameIn } from '../../records/customerInList';
import type { Delivery, DeliveryFlags } from '../../records/delivery';
import type { RequestBody } from '../../records/shown';
import { confirm, showError, texts, toast } from '../ui';
import { readFlags } from './readFlags';

const t = texts('services', 'deliveryRequests');

/** "refused": somebody else may have been faster; "stopped": the user has thought better of it. */
export type Outcome = 'done' | 'refused' | 'stopped';

async function askAndSend(
  question: string,
  url: string,
  params: RequestBody,
  done: string,
  isStillAsRead?: () => Promise<boolean>,
): Promise<Outcome> {
  if (!(await confirm(question))) return 'stopped';
  // Checked after the question, since the delivery may change while the dialog stands open. A
  // failed check counts as "stopped", not "refused", because nothing has been sent.
  if (isStillAsRead && !(await isStillAsRead())) return 'stopped';
  const reply = await rest.postData({ url, params, showPreloader: true, error: showError });
  if (!reply) return 'refused';
  toast(done, 'success');
  return 'done';
}

export const fetchDelivery = (cDeliveryNo: string) =>
  rest.getJSON<Delivery | null>({
    url: router.HTTP_DELIVERY_LOAD,
    params: { cDeliveryNo },
    isAwaited: true,
    error: showError,
  });

type Named = Pick<Delivery, 'cDeliveryNo'>;

/** `isStillAsRead`: where the user sees what is sent. */
export const auditDelivery = ({ cDeliveryNo }: Named, isStillAsRead?: () => Promise<boolean>): Promise<Outcome> =>
  askAndSend(
    t('是否确认发货？'),
    router.HTTP_DELIVERY_CONFIRM,
    { cDeliveryNos: [cDeliveryNo] },
    t('审核发货单成功'),
    isStillAsRead,
  );

/**
 * Neither this nor the deletion passes a check, so a yes leads straight to the request.
 */
export const unauditDelivery = ({ cDeliveryNo }: Named): Promise<Outcome> =>
  askAndSend(t('是否确认弃审？'), router.HTTP_DELIVERY_BACK, { cDeliveryNo }, t('弃审发货单成功'));

export const deleteDelivery = ({ cDeliveryNo }: Named): Promise<Outcome> =>
  askAndSend(t('是否确定要删除此条发货单信息？'), router.HTTP_DELIVERY_DEL, { cDeliveryNo }, t('删除发货单成功'));

/** `quiet`: the user doesn't wait for them. */
export const fetchDeliveryFlags = (
  deliveries: Pick<Delivery, 'id'>[],
  quiet = true,
): Promise<DeliveryFlags[] | undefined> =>
  readFlags({
    url: router.HTTP_DELIVERY_GETSHOWBTNLIST,
    params: { ids: deliveries.map(({ id }) => id) },
    none: [],
    quiet,
  });

type Payable = Pick<Delivery, 'cDeliveryNo' | 'salesOrgId' | 'bizId' | 'iAgentId'> & CustomerInList;

/** Opens the payment of a delivery that is paid by itself. */
export function payDelivery(delivery: Payable, isStaff: boolean, options?: { replace: boolean }): Promise<boolean> {
  // Missing ids become empty text, so the address says `orgId=` and not `orgId=undefined`.
  const { cDeliveryNo, salesOrgId = '', bizId = '', iAgentId } = delivery;
  // Staff pay on behalf of a customer, so his id and name go along; for others the object stays
  // empty.
  const agent = isStaff ? { id: iAgentId, cName: customerNameIn(delivery) } : {};
  const address = `pages/newpaybill.html?orderNo=${cDeliveryNo}&orgId=${salesOrgId}&bizId=${bizId}`;
  return open(address, { agent, isDelivery: true }, options);
}
