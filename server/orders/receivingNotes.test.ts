/*
 * Checks over HTTP who may sign for a delivery, and that a refused request leaves the stored data
 * alone. All tests share one server and the one note that is signed before they start, so the
 * expected numbers depend on it. The last test switches an option on in the shared world and
 * leaves it on.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { format, router } from '../../app/router';
import type { ReceivingNote } from '../../records/receivingNote';
import { type RunningServer, startServer } from '../startServer';
import { testClient } from '../testClient';

let server: RunningServer;

beforeAll(async () => {
  server = await startServer();
  server.world.tenant.unitOptions[11] = { RECEIVINGNOTE: true };
  const client = testClient(server.url);
  await client.login('dealer');
  const { data: note } = await client.get<ReceivingNote>(router.HTTP_SIGNIN_GETNEWRECEIVE, { deliveryNo: SENT });
  // Signs 100 of the first line and everything of the other lines, as the new note proposes. That
  // leaves 20 of the first line, the figure that the tests below expect.
  await client.post(router.HTTP_SIGNIN_SAVE, { receivingNote: withFirst(note, 100) });
});

afterAll(() => server.close());

/**
 * The constants may stand below the hook that uses them, because it runs only after the whole
 * module has been evaluated.
 */
const SENT = 'FHDD-2001-0003';
const NOTE = 'QSD-2001-0001';
const noRight = '您没有此操作的权限';
const first = { deliveryDetailId: 3000, receiveQuantity: 1 };

/**
 * Only index 0 is falsy, so just the first line is changed.
 */
const withFirst = (note: ReceivingNote, receiveQuantity: number): ReceivingNote => ({
  ...note,
  receivingNoteDetails: note.receivingNoteDetails.map((line, index) => (index ? line : { ...line, receiveQuantity })),
});

/**
 * The smallest body that the endpoints for saving and updating can read.
 */
const written = (line: object, rest = {}) => ({
  receivingNote: { attachments: [], receivingNoteDetails: [line], ...rest },
});

// Each row gives the user, the path, the body and a part of the expected message.
test.each<[string, string, object, string]>([
  ['manager', router.HTTP_SIGNIN_SAVE, written(first), noRight],
  ['hidden', router.HTTP_SIGNIN_SAVE, written(first), '单据不存在'],
  ['dealer', router.HTTP_SIGNIN_SAVE, written({ ...first, receiveQuantity: 21 }), '最多还可签收20盒'],
  ['dealer', router.HTTP_SIGNIN_SAVE, written({ ...first, receiveQuantity: -1 }), '最多还可签收20盒'],
  ['dealer', router.HTTP_SIGNIN_SAVE, written({ ...first, deliveryDetailId: 4000 }), '发货单未发货，不能签收'],
  ['hidden', router.HTTP_SIGNIN_UPDATE, written(first, { receiveNoteNo: NOTE }), '单据不存在'],
  ['dealer', router.HTTP_SIGNIN_CHECK, { receivingNoteNos: [NOTE] }, noRight],
  ['platform', router.HTTP_SIGNIN_CHECK, { receivingNoteNos: [NOTE] }, '单据不存在'],
  ['manager', format(router.HTTP_SIGNIN_DEL, NOTE), { _method: 'DELETE' }, noRight],
  ['dealer', router.HTTP_DELIVERY_TACK, { deliveryNo: SENT }, '发货单已发货，不能进行此操作'],
  ['manager', router.HTTP_DELIVERY_BACK, { cDeliveryNo: SENT }, '发货单已发货，不能进行此操作'],
])('what %s may not sign or change is refused without any button, too: %s %j', async (user, path, body, message) => {
  const client = testClient(server.url);
  await client.login(user);
  // The server works on the same objects in this process, so a deep copy is needed; plain
  // references would change along and the comparison would prove nothing.
  const before = structuredClone([server.world.receivingNotes, server.world.deliveries]);
  const reply = await client.post(path, body);
  // Some messages begin with the product's name, so only a part is compared.
  expect(reply).toMatchObject({ code: 999, message: expect.stringContaining(message) });
  expect([server.world.receivingNotes, server.world.deliveries]).toEqual(before);
});

test('a visitor signs only where the supplier takes such signatures, and reads no notes', async () => {
  const visitor = testClient(server.url);
  const { data } = await visitor.post<{ token: string }>(router.HTTP_AGENT_TOURISTLOGIN, { data: 'yuanhe' });
  Object.assign(visitor.sender, { token: data.token, corpUser: false });
  // A function, because the same question is put before and after the option is switched on.
  const ask = () => visitor.get(router.HTTP_SIGNIN_GETNEWRECEIVE, { deliveryNo: SENT });
  expect(await ask()).toMatchObject({ code: 999, message: '该企业未启用社会人签收！' });
  server.world.tenant.options.EXTERNALSCANRECEIVE = true;
  expect(await ask()).toMatchObject({ code: 200, data: { receivingNoteDetails: [{ maxReceiveQuantity: 20 }] } });
  expect(await visitor.get(format(router.HTTP_SIGNIN_DETAIL, NOTE))).toMatchObject({ code: 999 });
});
