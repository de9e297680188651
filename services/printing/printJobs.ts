import type { PrintJob } from './localPrint';

export interface ReceiptTemplate {
  templatecode: string;
  templatename?: string;
  pk_print_template: string;
  pk_bo: string;
  isAppDefault?: boolean;
}

/** What is printed of deliveries: a header for each, and the lines of them all. */
export interface PrintData {
  deliveryPrintHeader: { iDeliveryId: number }[];
  deliveryPrintBody: { iDeliveryId: number }[];
}

/** The template that was chosen on this device, else the usual one. */
export const templateInUse = (templates: ReceiptTemplate[], chosen?: string | null): ReceiptTemplate | undefined =>
  templates.find(({ templatecode }) => String(templatecode) === String(chosen)) ??
  templates.find(({ isAppDefault }) => isAppDefault);

/** A receipt for each delivery that has lines. */
export const printJobs = (
  { deliveryPrintHeader, deliveryPrintBody }: PrintData,
  { tplMeta, tplDataSource }: { tplMeta: string; tplDataSource: string },
): PrintJob[] =>
  deliveryPrintHeader.flatMap((header) => {
    const lines = deliveryPrintBody.filter(({ iDeliveryId }) => iDeliveryId === header.iDeliveryId);
    if (lines.length === 0) return [];
    return {
      billingcopiesofprintcopies: 1,
      tempJson: tplMeta,
      data: JSON.stringify({ deliveryPrintBody: lines, deliveryPrintHeader: [header] }),
      dataSource: tplDataSource,
    };
  });
