/*
 * Shows the status records that the calling page passes along as a timeline, in reverse order,
 * without a request of its own.
 */
import { publish } from '../../../app/pageLoader';
import { Screen } from '../../../app/Screen';
import type { StatusRecord } from '../../../records/order';
import { html, navbar, texts, when } from '../../../services/ui';
import { timeline } from './timeline';

const t = texts('pages', 'processInfo');

/** Who took a document through which step, and when. */
export class ProcessInfoController extends Screen {
  view() {
    // Copied before reversing, because reverse() works in place and would turn round the caller's
    // list.
    const records: StatusRecord[] = [...(this.page.query.oStatusRecord ?? [])].reverse();
    // Found by comparing times, not by position. An empty list gives undefined here, which does no
    // harm as the steps are drawn only when there are records.
    const latest = records.reduce((one, other) => (other.dCreated >= one.dCreated ? other : one), records[0]!);
    const steps = () =>
      timeline(
        records.map((record) => ({
          name: `${record.oCreater?.cFullName ?? ''} ${record.cName}`,
          time: record.dCreated,
          state: record === latest ? 'current' : 'done',
        })),
      );
    return html`
      ${navbar({ title: t('处理信息') })}
      <div class="page-content">${when(records.length > 0, steps)}</div>`;
  }
}
publish({ ProcessInfoController });
