/** One receipt, as the printer takes it. */
export interface PrintJob {
  billingcopiesofprintcopies: number;
  /** The template, the document's data and their description, each as JSON text. */
  tempJson: string;
  data: string;
  dataSource: string;
}

/** The receipt printer of the terminal. Absent where there is none. */
export const printer: { print?: (job: PrintJob) => void } = {};
