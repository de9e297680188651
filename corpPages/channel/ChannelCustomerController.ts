/*
 * Lists the customers of the channel page by page and opens the details of one when the user may
 * see them. Beginning restarts the list, and coming into view hands over to its comeBack. The
 * permission is checked on the tap, not while drawing, so a row looks the same to those who will
 * be refused.
 */
import { option } from '../../app/options';
import { publish } from '../../app/pageLoader';
import { fetchPage } from '../../app/query';
import { router } from '../../app/router';
import { Screen } from '../../app/Screen';
import { session } from '../../app/session';
import { open } from '../../app/views';
import {
  empty,
  html,
  icon,
  navbar,
  nothing,
  PagedList,
  pagedContent,
  pagedRows,
  texts,
  toast,
  when,
} from '../../services/ui';

const t = texts('corpPages', 'channelCustomer');

interface ChannelCustomer {
  agentId: number;
  /**
   * Tells apart rows of one customer who buys from several sellers, and so serves as the row's
   * key. Without it agentId is the key: 12 and 5 give 12, an absent one and 5 give 5.
   */
  agentRelationId?: number;
  name: string;
  agentCategoryName?: string;
  oAddress?: { cCity?: string; cArea?: string; cAddress?: string } | null;
  activate?: boolean;
}

/** All who buy on the supplier's platform, from the supplier or from others: once for each who sells to them. */
export class ChannelCustomerController extends Screen {
  private list = new PagedList<ChannelCustomer>(
    (page) => fetchPage({ url: router.HTTP_AGENT_CHANNELLIST, conditions: [], page }),
    () => this.update(),
  );

  pageInit() {
    void this.list.restart();
  }

  afterFromPageBack() {
    void this.list.comeBack();
  }

  private show({ agentId }: ChannelCustomer) {
    const { userType = 0 } = session.context ?? {};
    // Only the exact value NOTSHOW closes the details, and user types 1 and 3 get past even that.
    // Without a session context the type counts as 0, so the option alone decides.
    const maySee = option('IDENTIFYAGENTPUBPROPERTYS') !== 'NOTSHOW' || userType === 1 || userType === 3;
    if (maySee) void open(`corpPages/channelCustomerDetail.html?id=${agentId}`);
    else toast(t('无相关查看权限！'), 'tips');
  }

  view() {
    return html`
      ${navbar({ title: t('全部客户') })}
      ${pagedContent({
        list: this.list,
        rows: (customers) => html`
          <div class="card">
            ${pagedRows(
              customers,
              ({ agentId, agentRelationId }) => agentRelationId ?? agentId,
              (customer) => this.row(customer),
            )}
          </div>`,
        empty: empty({ icon: icon('users-round'), text: t('啊哦，您还没有相关的客户信息～') }),
      })}`;
  }

  private row(customer: ChannelCustomer) {
    const { name, agentCategoryName, oAddress, activate } = customer;
    // An absent activate counts as active here; only an explicit false greys the row.
    const isDisabled = activate === false;
    // join turns absent parts into nothing, so a city and a street without an area simply stand
    // together. The row then drops an empty category or place, which keeps a lone " | " from
    // showing.
    const place = [oAddress?.cCity, oAddress?.cArea, oAddress?.cAddress].join('');
    return html`
      <button class="cell customer ${isDisabled ? 'disabled' : ''}" @click=${() => this.show(customer)}>
        <span class="cell-text">
          <span class="customer-name" data-beside=${isDisabled ? t('已禁用') : nothing}>${name}</span>
          <span class="cell-note pick-note">${[agentCategoryName, place].filter(Boolean).join(' | ')}</span>
        </span>
        ${when(isDisabled, () => html`<span class="tag grey">${t('已禁用')}</span>`)}
      </button>`;
  }
}
publish({ ChannelCustomerController });
