import { ask } from '../../../app/views';
import type { DocumentLine, Remark, RemarkLine } from './remarkLines';

/** Lets the user write a remark for each line: of an order, or of lines that the opener has made ready. */
export async function writeRemarks(
  source: { orderInfo: { oOrderDetails?: DocumentLine[] } } | { skus: RemarkLine[] },
): Promise<Remark[] | undefined> {
  return (await ask<{ remark: Remark[] }>('pages/addRemarks.html', source))?.remark;
}
