/*
 * Turns a print job into what the terminal's printer takes and passes it to a sink. The template's
 * pages are filled with data, formed into lines and written as JSON text, as HTML or as strips to
 * be drawn, depending on the terminal. printReceipt picks the template and reports failures;
 * printHere adds a check of the terminal and a sink that calls its hardware.
 */
import { shell } from '../../app/host';
import { onDevice } from '../../app/store';
import { parseJson } from '../../app/utils';
import { getMactPrintPid } from '../device/hardware';
import { texts, toast } from '../ui';
import { fillPage, markersIn } from './fillTemplate';
import { formLines } from './lines';
import type { PrintJob, Sink } from './localPrint';
import { paperFor } from './paper';
import { type Strips, sendStrips } from './sendStrips';
import type { Collection, Page } from './template';
import { cutStrips, styleOf, writeHtml } from './writeHtml';
import { writeText } from './writeText';

const t = texts('services', 'printReceipt');

/** What the server gives as a template, or says why it has none. */
interface Answer {
  tempContent?: { Pages?: Collection<Page> };
  resultMsg?: string;
}

const readTemplate = ({ tempJson }: PrintJob) => (parseJson(tempJson) ?? {}) as Answer;

/**
 * Only a text that begins with a marker counts, so a template with fixed texts alone is no form.
 */
const isForm = ({ tempContent }: Answer) => markersIn(tempContent?.Pages).length > 0;

/** A whole receipt, or the strips of one that are drawn for the printer, as this terminal takes it. */
function writeReceipt(job: PrintJob): string | Strips {
  const pages = Object.values(readTemplate(job).tempContent!.Pages!);
  // The first page sets the width for all of them, as the pages are joined into one receipt.
  const { PageWidth } = pages[0]!;
  const paper = paperFor(PageWidth, getMactPrintPid());
  const [dataSource, data] = [parseJson(job.dataSource)!, parseJson(job.data)!];
  const groups = formLines(pages.flatMap((page) => fillPage(page, dataSource, data)));

  const { device, printing } = shell()!;
  const isLandi = device.vendor === 'LANDI';
  // The dots are dropped to compare versions as whole numbers: "1.0" becomes 10 and "1.1" becomes
  // 11. Without a version it is 0, which counts as the oldest.
  const version = Number.parseInt(printing?.version?.replaceAll('.', '') ?? '', 10) || 0;
  if (isLandi && version < 11) return JSON.stringify(writeText(groups, PageWidth));
  const html = writeHtml(groups, paper, (...code) => printing!.drawCode(...code));
  if (isLandi || paper.isFounPad || version >= 10) return styleOf() + html.flat().join('');
  return { strips: cutStrips(html), width: paper.width };
}

export async function printReceipt(given: PrintJob, send: Sink): Promise<void> {
  // A terminal may keep a template of its own for jobs without one.
  const kept = parseJson(onDevice.get('billing_printTemplate'));
  // The order of the spreads matters: what is kept replaces the template and data source of the
  // given job, but the document's data is put back last. With nothing kept, the job stays as it
  // was and fails the next check.
  const job = isForm(readTemplate(given)) ? given : { ...given, ...kept, data: given.data };
  const template = readTemplate(job);
  if (!isForm(template)) {
    // The server's reason is shown only when there are no pages at all; pages without markers get
    // the general message.
    toast((!template.tempContent?.Pages && template.resultMsg) || t('打印模板不正确!'), 'error');
    return;
  }
  let receipt: ReturnType<typeof writeReceipt>;
  try {
    // A throw in here, such as for a list without rows, gets its own message instead of the one
    // that the queue in localPrint shows.
    receipt = writeReceipt(job);
  } catch (failure) {
    console.warn('The receipt cannot be written', failure);
    toast(t('模板解析失败!'), 'error');
    return;
  }
  const copies = job.billingcopiesofprintcopies || 1;
  // A whole receipt is sent once with the number of copies, while strips are sent again for each
  // copy. If drawing fails midway, the strips already sent stay printed.
  if (typeof receipt === 'string') send(receipt, copies);
  else await sendStrips(receipt, copies, send).catch((failure) => console.warn('The receipt ends here', failure));
}

/** Prints on this terminal, if it is one of those that can. */
export async function printHere(job: PrintJob): Promise<void> {
  const { device, printing } = shell()!;
  if (![device.model, device.vendor].includes('SUNMI') && printing?.version !== '1.1') {
    toast(t('暂不支持该终端的打印功能'), 'tips');
    return;
  }
  await printReceipt(job, (content, end) => {
    const hardware = shell()?.JavaToJs;
    if (hardware) hardware.HardwareInterface('print', content, end);
    else toast(t('初始化打印失败！'), 'tips');
  });
}
