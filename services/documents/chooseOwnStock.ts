import { option } from '../../app/options';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { busy, html, openSheet, pickCell, showError, texts, toast } from '../ui';

const t = texts('services', 'chooseOwnStock');

interface Warehouse {
  id: number;
  code: string;
  name: string;
}

async function loadWarehouses(agentId: number): Promise<Warehouse[] | 'none' | undefined> {
  const isMerchant = await rest.getJSON<boolean>({
    url: format(router.HTTP_ORGINAZATION_CHECKMERCHANTTYPE, agentId),
    isAwaited: true,
    error: showError,
  });
  if (isMerchant && !isMerchant.data) return 'none';
  const merchant =
    isMerchant &&
    (await rest.getJSON<{ id: number } | null>({
      url: format(router.HTTP_ORGINAZATION_GETMERCHANTBYAGENTID, agentId),
      isAwaited: true,
      error: showError,
    }));
  if (!merchant?.data) return merchant && [];
  const warehouses = await rest.postData<Warehouse[] | null>({
    url: router.HTTP_DELIVERY_STOCKLIST,
    params: { bizId: merchant.data.id },
    isRead: true,
    error: showError,
  });
  return warehouses && (warehouses.data ?? []);
}

const choose = (warehouses: Warehouse[]): Promise<Warehouse | undefined> =>
  new Promise((resolve) => {
    let chosen: Warehouse | undefined;
    const row = (warehouse: Warehouse) =>
      pickCell({ key: warehouse.id, name: warehouse.name, note: warehouse.code }, () => {
        chosen = warehouse;
        sheet.close();
      });
    const sheet = openSheet({
      title: () => t('选择仓库'),
      content: () => html`${warehouses.map(row)}`,
      closed: () => resolve(chosen),
    });
  });

/**
 * Where a customer who keeps a stock of his own puts goods, or takes them from. Answers without a warehouse where
 * none has to be chosen; with nothing when he has left without a choice, or had none: he has been told.
 */
export async function chooseOwnStock(agentId: number): Promise<{ stockId?: number } | undefined> {
  if (!option('OPENSTOCK') || !option('USERSELECTSTOCK')) return {};
  const warehouses = await busy(loadWarehouses(agentId));
  if (warehouses === 'none') return {};
  if (warehouses?.length === 0) toast(t('暂无可选仓库'), 'tips');
  const chosen = warehouses?.length ? await choose(warehouses) : undefined;
  return chosen && { stockId: chosen.id };
}
