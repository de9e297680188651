/*
 * Prints small receipts from a page opened with the host `pos` and checks what reaches the printer
 * or what the user is told. receipt builds a job whose template, field aliases and data fit
 * together, and the tests then change the shell's device or printing object inside the page before
 * they print. Those changes last as long as the page, so each test opens its own.
 */
import { expect, test } from 'vitest';
import type { PrintJob } from '../services/printing/localPrint';
import { inClient, openClient, toast } from './client';

/** A receipt with so many lines, of which the first is the number of the document. */
function receipt(no: string, lines: number): PrintJob {
  // The first text is a placeholder that is resolved through the aliases: 发货单 leads to `header`
  // and 单号 to `no`. With 6 lines the rest are 第2行 to 第6行; with 1 line there are none.
  const texts = ['{发货单.单号}', ...Array.from({ length: lines - 1 }, (_, index) => `第${index + 2}行`)];
  const bands = texts.map((Value, top) => ({
    ClientRectangle: `0,${top},5,1`,
    Components: { 0: { ClientRectangle: '0,0,5,1', Text: { Value } } },
  }));
  return {
    billingcopiesofprintcopies: 2,
    tempJson: JSON.stringify({ tempContent: { Pages: { 0: { PageWidth: 5.8, Components: { ...bands } } } } }),
    dataSource: JSON.stringify({ 0: { Name: 'header', Alias: '发货单', 1: { Name: 'no', Alias: '单号' } } }),
    data: JSON.stringify({ header: [{ no }] }),
  };
}

const terminal = async () => (await openClient({ path: '/?host=pos' })).page;

test('a terminal gets receipts in the form that it takes, one whole receipt after the other', async () => {
  const page = await terminal();
  const print = (vendor: string, version?: string) =>
    inClient(
      page,
      async ({ vn, nativeShell }, { jobs, vendor, version }) => {
        // Vendor and version are set on every call, so a call without a version clears the one
        // left by the call before.
        Object.assign(nativeShell!.device, { vendor });
        Object.assign(nativeShell!.printing!, { version });
        const sent: [string, unknown][] = [];
        // Both jobs start together; only a queue in the printing code keeps the pieces of A and B
        // from mixing in `sent`.
        await Promise.all(jobs.map((job) => vn.print.printData(job, (...piece) => void sent.push(piece))));
        return sent;
      },
      { jobs: [receipt('A', 6), receipt('B', 1)], vendor, version },
    );

  // One string must hold the first and the last line of A, which shows that it was not cut. The 2
  // beside it is the number of copies.
  const whole = [
    [expect.stringMatching(/^<style>.*>A<.*>第6行</s), 2],
    [expect.stringMatching(/>B</), 2],
  ];
  expect(await print('SUNMI', '1.0')).toEqual(whole);
  expect(await print('LANDI', '1.1')).toEqual(whole);
  expect(await print('LANDI')).toEqual([
    [expect.stringMatching(/^\[{"text":"A"/), 2],
    [expect.stringMatching(/^\[{"text":"B"/), 2],
  ]);

  // Here A is cut in two and each copy is sent separately: false, true for the first copy, the
  // same again for the second, then one 'true' for each copy of B. 'true' marks the last piece of
  // a copy.
  const pieces = await print('SUNMI');
  const [first, last, again, lastAgain, other] = pieces.map(([picture]) => picture);
  expect(pieces.map(([, end]) => end)).toEqual(['false', 'true', 'false', 'true', 'true', 'true']);
  expect([again, lastAgain]).toEqual([first, last]);
  expect(new Set([first, last, other]).size).toBe(3);
});

test('who prints is told why nothing comes out', async () => {
  const page = await terminal();
  const print = async (changes: Partial<PrintJob>, told: string) => {
    await inClient(page, ({ vn }, job) => vn.native.localPrint(job), { ...receipt('A', 1), ...changes });
    await toast(page).getByText(told).waitFor();
  };
  await print({ tempJson: '{"resultMsg":"模版已停用"}' }, '模版已停用');
  await print({ tempJson: '{"tempContent":{"Pages":{}}}' }, '打印模板不正确!');
  await print({ data: '{"header":[]}' }, '模板解析失败!');
  // Comes last because the vendor stays changed, and the template messages above need a supported
  // one.
  await inClient(page, ({ nativeShell }) => void Object.assign(nativeShell!.device, { vendor: 'HUAWEI' }));
  await print({}, '暂不支持该终端的打印功能');
});

test('a terminal may say nothing of its paper, and keep a template for documents without one', async () => {
  const page = await terminal();
  await inClient(page, ({ nativeShell }) => {
    nativeShell!.JavaToJs!.HardwareInterfaceSync = () => null;
  });
  const { tempJson, dataSource } = receipt('A', 1);
  // The stored template carries no document number, so the B in the picture can come only from the
  // job's own data.
  const kept = JSON.stringify({ tempJson, dataSource });
  await page.evaluate((text) => localStorage.setItem('billing_printTemplate', text), kept);
  await inClient(page, ({ vn }, job) => vn.native.localPrint(job), { ...receipt('B', 1), tempJson: '{}' });
  await page.getByRole('img', { name: 'B' }).first().waitFor();
});

test('a receipt that is never drawn holds up the next one only for a while', async () => {
  const { page } = await openClient({ path: '/?host=pos', clock: true });
  await inClient(
    page,
    ({ vn, nativeShell }, [stuck, next]) => {
      const { printing } = nativeShell!;
      const { toImage } = printing!;
      // Puts the real function back on its first call, so only A gets a promise that does not
      // settle and B is drawn normally.
      printing!.toImage = () => {
        printing!.toImage = toImage;
        return new Promise(() => {});
      };
      vn.native.localPrint(stuck!);
      vn.native.localPrint(next!);
    },
    [receipt('A', 1), receipt('B', 1)],
  );
  // Printing must have begun before the clock jumps, otherwise the time would pass before anything
  // waits for it.
  await page.waitForSelector('#printop', { state: 'attached' });
  await page.clock.fastForward(30_000);
  await page.getByRole('img', { name: 'B' }).first().waitFor();
  expect(await page.getByRole('img', { name: 'A' }).count()).toBe(0);
});
