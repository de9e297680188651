/*
 * Loads and draws a member's points, the total above a history that grows page by page. `load` has
 * to come first: it sets the member, asks whether points are offered to him, and only then fetches
 * history and total. Whoever creates `Points` passes `update`, which is called whenever there is
 * something new to draw.
 */
import { fetchPage } from '../../../app/query';
import { rest } from '../../../app/rest';
import { format, router } from '../../../app/router';
import type { Numeric } from '../../../records/decimal';
import type { PointChange } from '../../../records/fund';
import { hasPoints } from '../../../services/business/points';
import {
  html,
  loadFailed,
  PagedList,
  showError,
  skeletonRows,
  type TemplateResult,
  texts,
  when,
} from '../../../services/ui';

const t = texts('pages', 'points');

const PAGE = 8;

/** Points that came or went. */
export const pointRow = ({ memo, point_change_time, chang_points }: PointChange): TemplateResult => html`
  <div class="cell">
    <span class="cell-text">${memo}<span class="cell-note pick-note">${point_change_time}</span></span>
    <b class="points-change ${chang_points < 0 ? 'spent' : ''}">${chang_points > 0 ? '+' : ''}${chang_points}</b>
  </div>`;

/** What a member can spend. */
export async function fetchPoints(agentId: Numeric): Promise<Numeric | undefined> {
  const url = format(router.HTTP_AGENT_LOADAGENTTOTALPOINT, agentId);
  const reply = await rest.getJSON<{ points?: Numeric } | null>({ url, error: showError });
  // A failed request stays undefined, while a reply without points counts as 0.
  return reply && (reply.data?.points ?? 0);
}

/** A member's points and where they came from. */
export class Points {
  /** Shown only to customers whose points are worth something. */
  isOffered = false;
  /** Absent until it is there. */
  private total?: Numeric;
  /**
   * The history reads this at each request, not when it is created, so `load` sets it before
   * `restart`.
   */
  private agentId: Numeric = '';
  private readonly history: PagedList<PointChange>;

  constructor(private readonly update: () => void) {
    this.history = new PagedList(
      (page) =>
        fetchPage<PointChange>({
          url: router.HTTP_AGENT_LOADAGENTPOINTS,
          page,
          pageSize: PAGE,
          body: { agentId: this.agentId },
          quiet: true,
        }),
      update,
    );
  }

  async load(agentId: Numeric): Promise<void> {
    this.agentId = agentId;
    this.isOffered = !!(await hasPoints(agentId));
    this.update();
    if (!this.isOffered) return;
    // Not awaited: history and total load side by side, and the history redraws through its own
    // callback.
    void this.history.restart();
    this.total = await fetchPoints(agentId);
    this.update();
  }

  view(): TemplateResult {
    return html`
      <section class="card">
        <h2 class="card-title">${t('可用积分 {0}', this.total ?? '')}</h2>
        ${this.rows()}
      </section>`;
  }

  private rows() {
    const { rows, failed, complete, loading } = this.history;
    const retry = () => void this.history.retry();
    // A failure takes the whole place only while there are no rows.
    if (!rows) return failed ? loadFailed(retry) : skeletonRows();
    // If a later page fails, the rows stay and the same button asks for that page again.
    const more = () => void (failed ? this.history.retry() : this.history.more());
    return html`
      ${rows.map(pointRow)}
      ${when(
        !complete,
        () => html`<button class="link points-more" ?disabled=${loading} @click=${more}>${t('展开更多')}</button>`,
      )}`;
  }
}
