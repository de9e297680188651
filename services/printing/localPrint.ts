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

let running: Promise<void> = Promise.resolve();

/** Each receipt waits for the ones before it. */
function inTurn(print: (printing: typeof import('./printReceipt')) => Promise<void>): Promise<void> {
  running = running
    .then(() => import('./printReceipt'))
    .then(print)
    .catch((failure) => {
      console.warn('Nothing is printed', failure);
      toast(t('初始化打印失败！'), 'tips');
    });
  return running;
}

export const printData = (job: PrintJob, send: Sink) => inTurn(({ printReceipt }) => printReceipt(job, send));

/** Prints on the terminal that this is. */
export function localPrint(job: PrintJob): void {
  if (shell() && isAndroid()) void inTurn(({ printHere }) => printHere(job));
}
