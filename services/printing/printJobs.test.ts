/*
 * Checks which template is used on a device and how print data is split into one job per delivery.
 */
import { expect, test } from 'vitest';
import { printJobs, type ReceiptTemplate, templateInUse } from './printJobs';

const templates = [{ templatecode: 'a' }, { templatecode: 'b', isAppDefault: true }] as ReceiptTemplate[];

// Neither "gone" nor null equals a template code, so both fall back to the one marked
// isAppDefault.
test.each([
  ['a', 'a'],
  ['gone', 'b'],
  [null, 'b'],
])('of the template %s that was chosen, %s is left', (chosen, used) => {
  expect(templateInUse(templates, chosen)?.templatecode).toBe(used);
});

test('without a chosen or a usual template there is none', () => {
  expect(templateInUse(templates.slice(0, 1), 'gone')).toBeUndefined();
});

test('each delivery gets a receipt with its own lines; one without lines gets none', () => {
  // Delivery 1 has a header without lines and delivery 3 a line without a header, so only delivery
  // 2 makes a job.
  const data = {
    deliveryPrintHeader: [{ iDeliveryId: 1 }, { iDeliveryId: 2 }],
    deliveryPrintBody: [
      { iDeliveryId: 2, name: 'x' },
      { iDeliveryId: 3, name: 'y' },
    ],
  };
  const jobs = printJobs(data, { tplMeta: '{}', tplDataSource: '[]' });
  expect(jobs).toMatchObject([{ billingcopiesofprintcopies: 1, tempJson: '{}', dataSource: '[]' }]);
  expect(JSON.parse(jobs[0]!.data)).toEqual({
    deliveryPrintBody: [{ iDeliveryId: 2, name: 'x' }],
    deliveryPrintHeader: [{ iDeliveryId: 2 }],
  });
});
