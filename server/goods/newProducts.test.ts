/*
 * Follows a product from a manager's save to the dealer's lists, then tries the same saves without
 * the rights. Two clients share one server, so what the manager stores is what the dealer reads.
 * The helpers send through `manager`, under whichever login it has at that moment.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { router } from '../../app/router';
import type { NewProduct } from '../../records/newProduct';
import type { KeptClass, Product, ProductClass } from '../../records/product';
import { type RunningServer, startServer } from '../startServer';
import { testClient } from '../testClient';

let server: RunningServer;
let manager: ReturnType<typeof testClient>;
let dealer: ReturnType<typeof testClient>;

beforeEach(async () => {
  server = await startServer();
  manager = testClient(server.url);
  dealer = testClient(server.url);
  await manager.login('manager');
  await dealer.login('dealer');
});
afterEach(() => server.close());

const saveClass = (productClass: Partial<KeptClass>) =>
  manager.post(router.HTTP_PRODUCT_SAVEPRODUCTCLASS, { productClass });

/**
 * The product travels as JSON text within the body, as the endpoint parses it itself. Fields in
 * `record` override the defaults.
 */
const saveProduct = (record: Partial<NewProduct>) => {
  const newProduct: NewProduct = {
    iStatus: 1,
    cCode: '0071',
    cName: '鉴湖桂花米酒 500ml',
    oUnit: { id: 1 },
    bRecommended: false,
    lsProductParameters: [],
    lsProductSkus: [],
    ...record,
  };
  return manager.post(router.HTTP_PRODUCT_UPDATEPRODUCT, { newProduct: JSON.stringify(newProduct) });
};

it('a product is on sale in its class, under the name that the class has now', async () => {
  await saveClass({ cName: '米酒', cCode: 'MJ', iParentId: 1, iStatus: 1 });
  // A new class is appended, so the last one is the class just saved.
  const { id, cCode, iParentId } = server.world.classes.at(-1)!;
  expect(await saveProduct({ oProductClass: { id, iStatus: 1 }, fSalePrice: 18.5 })).toMatchObject({ code: 200 });
  // Sending the id renames the class after the product was saved, which shows that the product
  // holds on to the id and not the name.
  await saveClass({ id, cCode, iParentId, cName: '甜米酒', iStatus: 1 });

  const { data: classes } = await dealer.get<ProductClass[]>(router.HTTP_PRODUCT_GETUPCLASSES);
  expect(classes[0]!.lsChildClass!.map(({ cName }) => cName)).toContain('甜米酒');
  const { data } = await dealer.get<{ data: Product[] }>(router.HTTP_PRODUCT_GETMUPPRODUCTS, { classid: id });
  expect(data.data).toMatchObject([{ cName: '鉴湖桂花米酒 500ml', cCode: '0071', fSalePrice: 18.5 }]);

  // The class still has a product, so deleting it is refused.
  expect(await manager.post(router.HTTP_PRODUCT_DELCLASS, { id })).toMatchObject({ code: 999 });
  // Without an id this counts as another product, and its code is already taken.
  expect(await saveProduct({ oProductClass: { id, iStatus: 1 } })).toMatchObject({ message: '商品编码0071已存在' });
});

it('only a manager with the right keeps products and classes', async () => {
  const productClass = { cName: '米酒', cCode: 'MJ', iStatus: 1 };
  expect(await dealer.post(router.HTTP_PRODUCT_SAVEPRODUCTCLASS, { productClass })).toMatchObject({ code: 999 });
  // From here both helpers act as the clerk.
  await manager.login('clerk');
  expect(await saveClass(productClass)).toMatchObject({ code: 999 });
  expect(await saveProduct({ oProductClass: { id: 3, iStatus: 1 } })).toMatchObject({ code: 999 });
  // The refusals left nothing behind.
  expect(server.world.newProducts).toEqual([]);
});
