/*
 * Lists, shows, saves and deletes the warehouses of the asker's company. The asker's corpId leads
 * to the company's shops, and their bizId values pick the warehouses out of the shared master
 * data. Every endpoint looks through that selection, so another company's warehouse is answered as
 * if it did not exist. Writing changes the master data array in place, after the asker's right has
 * been checked.
 */
import { router } from '../../app/router';
import type { Warehouse, WrittenWarehouse } from '../../records/warehouse';
import { checkRight } from '../asker';
import { type Call, type Endpoint, get, post, refuse } from '../endpoints';
import { nextId } from '../ids';
import type { World } from '../world';

type Stored = World['masterData']['warehouses'][number];

/** What there is stands with the other master data. */
export const seed = () => ({});

const shopsOf = ({ world, asker }: Pick<Call, 'world' | 'asker'>) =>
  world.company.companies.find(({ corpId }) => corpId === asker.account.user.corpId)?.units ?? [];

/**
 * The filter makes a new array of the same objects. Saving and deleting rely on that when they
 * look up a found warehouse by identity.
 */
const ownWarehouses = (call: Pick<Call, 'world' | 'asker'>): Stored[] =>
  call.world.masterData.warehouses.filter(({ bizId }) => shopsOf(call).some((shop) => shop.bizId === bizId));

function findWarehouse(call: Pick<Call, 'world' | 'asker'>, id: unknown): Stored {
  // An id from the query is text, so "12" must become 12 before the strict comparison. A missing
  // id becomes NaN, which equals nothing, and is refused.
  const found = ownWarehouses(call).find((one) => one.id === Number(id));
  if (!found) throw refuse('仓库不存在');
  return found;
}

/** Something lies in it, or has been sent from it. */
const isUsed = ({ deliveries }: World, { id, share }: Stored): boolean =>
  share > 0 || deliveries.some(({ oDeliveryDetails }) => oDeliveryDetails.some(({ iStockId }) => iStockId === id));

function toWarehouse(call: Pick<Call, 'world' | 'asker'>, stored: Stored): Warehouse {
  const { id, code, name, saleOrgId, details = {} } = stored;
  // Some organisations sell to single customers only.
  const others = call.world.company.customers.flatMap(({ relations }) => relations);
  // Own shops come first, so they win where a customer relation has the same saleOrgId.
  const shop = [...shopsOf(call), ...others].find((one) => one.saleOrgId === saleOrgId);
  // Order matters: details may override the fields above them, but never cERPCode and bUsed, which
  // are worked out here.
  return {
    id,
    cCode: code,
    cName: name,
    stockOrgId: saleOrgId,
    stockOrgName: shop?.orgName ?? shop?.bizName,
    ...details,
    cERPCode: details.cOutSysKey,
    bUsed: isUsed(call.world, stored) ? 1 : 0,
  };
}

function save(call: Call<{ data: WrittenWarehouse }>): number {
  const { world, body } = call;
  checkRight(call.asker, 'manager', 'stockSetting');
  const { warehouses } = world.masterData;
  // The fields named here are kept out of `others`. Left in, they would land in the details and
  // cover the record's own values when it is shown.
  const { id, cCode, cName, bizId, stockOrgId, stockOrgName, oAddress, ...others } = body.data;
  const saved = id ? findWarehouse(call, id) : undefined;
  if (!cCode || !cName) throw refuse('请填写仓库编码和名称');
  // The warehouse being saved is left out of the comparison, so it may keep its code. For a new
  // one `saved?.id` is undefined and every own warehouse counts. Other companies may use the same
  // code.
  if (ownWarehouses(call).some(({ id: other, code }) => other !== saved?.id && code === cCode)) {
    throw refuse('仓库编码已存在');
  }
  // An unknown stockOrgId leaves an existing warehouse with its shop; a new one goes to the
  // company's first shop, so there must be one.
  const shop = shopsOf(call).find(({ saleOrgId }) => saleOrgId === stockOrgId) ?? saved ?? shopsOf(call)[0]!;
  const { province: cProvince, city: cCity, area: cArea } = oAddress ?? {};
  // Details are replaced, not merged: what the request omits is lost. The share is carried over
  // because isUsed depends on it.
  const warehouse: Stored = {
    id: saved?.id ?? nextId(warehouses),
    code: cCode,
    name: cName,
    bizId: shop.bizId,
    saleOrgId: shop.saleOrgId,
    share: saved?.share ?? 0,
    details: { ...others, cProvince, cCity, cArea },
  };
  if (saved) warehouses[warehouses.indexOf(saved)] = warehouse;
  else warehouses.push(warehouse);
  return warehouse.id;
}

export const endpoints: Endpoint[] = [
  get(router.HTTP_AGENT_GETSTOCKS, (call) => ownWarehouses(call).map((stored) => toWarehouse(call, stored))),
  get(router.HTTP_AGENT_GETSTOCK, (call) => toWarehouse(call, findWarehouse(call, call.query.id))),
  post(router.HTTP_AGENT_SAVESTOCK, save),
  post(router.HTTP_AGENT_DELSTOCK, (call: Call<{ id: number }>) => {
    checkRight(call.asker, 'manager', 'stockSetting');
    const found = findWarehouse(call, call.body.id);
    // Deliveries point to a warehouse by its id, so one that they name has to stay.
    if (isUsed(call.world, found)) throw refuse('该仓库已被使用，不能删除');
    const { warehouses } = call.world.masterData;
    warehouses.splice(warehouses.indexOf(found), 1);
  }),
];
