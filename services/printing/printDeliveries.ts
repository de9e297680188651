/*
 * Prints receipts for chosen deliveries on the terminal this runs on. The print data comes first,
 * then the template in use, then that template's layout and data source; when one of these is
 * missing, the answer is false and nothing is printed. The jobs then go to the queue of
 * localPrint, so true means that they were handed over, not that paper came out.
 */
import { isAndroid, shell } from '../../app/host';
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { isStaff } from '../../app/session';
import { settings } from '../../app/settings';
import { busy, showError, texts, toast } from '../ui';
import { localPrint } from './localPrint';
import { type PrintData, printJobs, type ReceiptTemplate, templateInUse } from './printJobs';

const t = texts('services', 'printDeliveries');

/** Managers print receipts on terminals that have a printer. */
export const canPrint = (): boolean => !!settings.runtime.isShowPrint && isStaff() && !!shell() && isAndroid();

/** The receipt templates of the tenant; nothing when they did not come. */
export async function fetchTemplates(): Promise<ReceiptTemplate[] | undefined> {
  const reply = await rest.getJSON<ReceiptTemplate[] | null>({
    url: router.HTTP_DELIVERY_DELIVERYPRINTHEADER,
    isAwaited: true,
    error: showError,
  });
  // No reply stays as it is, while a reply with null as its data becomes an empty list.
  // loadTemplate needs the difference: it is silent after the first and asks for a template to be
  // set up after the second.
  return reply && (reply.data ?? []);
}

async function loadTemplate(): Promise<ReceiptTemplate | undefined> {
  const templates = await fetchTemplates();
  if (!templates) return undefined;
  const template = templateInUse(templates, shell()?.storage.getItem('currentTpl'));
  if (templates.length === 0) toast(t('请先设置小票打印模版'), 'tips');
  else if (!template) toast(t('请先设置默认小票打印模版'), 'tips');
  return template;
}

/** A receipt says what the server has written: "872.00", not 872. */
const ask = <T>(url: string, params: object) =>
  rest.postData<T | null>({ url, params, isRead: true, keepsNulls: true, error: showError });

type Deliveries = { id: number; cDeliveryNo: string }[];

async function print(deliveries: Deliveries): Promise<boolean> {
  const data = await ask<PrintData>(router.HTTP_DELIVERY_GETPRINTDATA, { ids: deliveries.map(({ id }) => id) });
  // Templates are asked for only once there is data, so a failed first request brings no message
  // about templates as well.
  const template = data?.data && (await loadTemplate());
  if (!data?.data || !template) return false;
  // Nothing waits for this request and its failure is swallowed, so it can neither delay nor stop
  // the receipts.
  void rest.postData({
    url: router.HTTP_DELIVERY_PRINTRECORD,
    params: deliveries.map(({ cDeliveryNo }) => cDeliveryNo),
    quiet: true,
    error: () => {},
  });
  const { pk_print_template: tplPk, pk_bo: modelPk } = template;
  const form = await ask<{ tplMeta: string; tplDataSource: string }>(router.HTTP_DELIVERY_GETPRINTMETA, {
    tplPk,
    modelPk,
  });
  if (!form?.data) return false;
  shell()?.ui.toast(t('开始打印小票~~~'));
  for (const job of printJobs(data.data, form.data)) localPrint(job);
  return true;
}

/** Prints a receipt for each of these deliveries. Answers whether they were handed to the printer. */
export const printDeliveries = (deliveries: Deliveries): Promise<boolean> => busy(print(deliveries));
