import { isAndroid, shell } from '../../app/host';
import { texts, toast } from '../ui';

const t = texts('services', 'localPrint');

/** A document to be printed, so many times. */
export interface PrintJob {
  billingcopiesofprintcopies: number;
  /** The template, the document's data and their description, each as JSON text. */
  tempJson: string;
  data: string;
  dataSource: string;
}

/** Takes a piece of a receipt and whether it is the last one, or a whole receipt and how often it is printed. */
export type Sink = (content: string, end: 'true' | 'false' | number) => void;

/** Prints on the terminal that this is. */
export function localPrint(job: PrintJob): void {
  if (!shell() || !isAndroid()) return;
  import('./printReceipt').then(({ printHere }) => printHere(job)).catch(() => toast(t('初始化打印失败！'), 'tips'));
}
