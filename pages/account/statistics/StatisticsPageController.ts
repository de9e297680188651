/*
 * Draws the number of visits to each page as a bar chart and lets the user reset these counts.
 * `read` fetches the rows, and `view` hands `content` the function that turns them into a chart. A
 * successful reset calls `load`, so what is shown afterwards comes from the server again and isn't
 * just emptied here.
 */
import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { LoadedScreen } from '../../../services/screens/LoadedScreen';
import { confirm, empty, html, icon, navbar, oneAtATime, showError, texts, toast } from '../../../services/ui';
import { barChart } from '../../../services/ui/charts';
import { mapping } from './pageLabels';

const t = texts('pages', 'statisticsPage');

interface Visits {
  name: string;
  count: number;
}

/** How often each page of the client has been opened. */
export class StatisticsPageController extends LoadedScreen<Visits[]> {
  protected async read() {
    const reply = await rest.getJSON<unknown>({ url: router.HTTP_STATISTIC_GET, isAwaited: true });
    // Anything but an array counts as not loaded. An empty array passes and leads to the notice in
    // `chart`.
    return Array.isArray(reply?.data) ? reply.data : undefined;
  }

  private reset = oneAtATime(async () => {
    if (!(await confirm(t('是否确定要清空全部统计信息？')))) return;
    const reply = await rest.postData({ url: router.HTTP_STATISTIC_DEL, error: showError });
    // Without a reply the old counts stay on screen, and no success is announced.
    if (!reply) return;
    toast(t('统计重置成功！'), 'success');
    await this.load();
  });

  view() {
    return html`
      ${navbar({
        title: t('Dovrik移动版统计'),
        right: html`<button class="navbar-link" @click=${this.reset}>${t('重置统计')}</button>`,
      })}
      <div class="page-content">${this.content((visits) => this.chart(visits))}</div>`;
  }

  private chart(visits: Visits[]) {
    if (visits.length === 0) return empty({ icon: icon('chart-column'), text: t('还没有访问记录') });
    return html`
      <section class="card">
        <h2 class="card-title">${t('访问次数')}</h2>
        ${barChart(visits.map(({ name, count }) => ({ label: mapping(name) ?? name, value: count, text: String(count) })))}
      </section>`;
  }
}
publish({ StatisticsPageController });
