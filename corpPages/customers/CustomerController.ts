import { cache } from '../../app/cache';
import { publish } from '../../app/pageLoader';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { type Page, Screen } from '../../app/Screen';
import { ownRights } from '../../app/session';
import { open, waitHere } from '../../app/views';
import type { Applicant } from '../../records/joinApplication';
import { type Customer, fetchCustomers } from '../../services/business/customers';
import { orderFor } from '../../services/business/insteadOrder';
import { type FilterValues, valueIn } from '../../services/filters/filterForm';
import { openFilter } from '../../services/filters/openFilter';
import { ahead } from '../../services/pickers/useDefines/choices';
import {
  confirm,
  empty,
  html,
  icon,
  navbar,
  once,
  PagedList,
  pagedContent,
  repeat,
  searchBar,
  segments,
  showError,
  swipeRow,
  type TemplateResult,
  texts,
  toast,
  when,
} from '../../services/ui';
import { customerConditions, isSearched } from './customerConditions';
import { applicantRows, customerRows, loadSearchedFields } from './customerFilter';
import { fetchApplicants, removeApplicant, removeCustomer } from './customerRequests';

const t = texts('corpPages', 'customer');

type Tab = 'agent' | 'potentialAgent';

/** The field of each tab's filter that the search bar fills. */
const KEYWORD = { agent: 'agentKeyword', potentialAgent: 'corpName' } as const;

const SAVED = 'customerListSearchParams';

const pageSize = Math.ceil(screen.height / 65);

/** The supplier's customers, for whom a manager may order, and those who have asked to become customers. */
export class CustomerController extends Screen {
  private tab: Tab = 'agent';
  private filters: Record<Tab, FilterValues> = { agent: {}, potentialAgent: {} };
  /** Stands in the search bar; it counts once it is sent. */
  private typed = '';
  private searchedFields = ahead(loadSearchedFields);
  private lists = {
    agent: new PagedList<Customer>(
      (page) => this.fetchCustomers(page),
      () => this.update(),
    ),
    potentialAgent: new PagedList<Applicant>(
      (page) => fetchApplicants(this.filters.potentialAgent, page, pageSize),
      () => this.update(),
    ),
  };
  /** Those that are being deleted are off the screen already, and come back only when that fails. */
  private gone = { agent: new Set<number>(), potentialAgent: new Set<number>() };

  pageInit({ fromPage }: Page) {
    // Who begins the tab anew goes on with his search; who comes from elsewhere does not.
    const saved = fromPage && (cache.get(SAVED) as FilterValues | undefined);
    this.filters = { agent: saved ?? {}, potentialAgent: {} };
    this.searchedFields = ahead(loadSearchedFields);
    const { agentList, potentialAgent } = ownRights();
    this.show(potentialAgent && !agentList ? 'potentialAgent' : 'agent');
  }

  /** The record that was open may have changed, and others with it. */
  afterFromPageBack() {
    if (this.lists[this.tab].rows) void this.lists[this.tab].renew();
  }

  private fetchCustomers(page: number) {
    const filter = this.filters.agent;
    cache.set(SAVED, filter);
    return fetchCustomers({ conditions: customerConditions(filter), page, pageSize });
  }

  private readonly show = (tab: Tab) => {
    this.tab = tab;
    this.search(this.filters[tab]);
  };

  private search(filter: FilterValues) {
    this.filters[this.tab] = filter;
    this.typed = valueIn(filter, KEYWORD[this.tab]);
    void this.lists[this.tab].restart();
  }

  private searchFor(value: string) {
    const filter = this.filters[this.tab];
    const field = KEYWORD[this.tab];
    if (value !== valueIn(filter, field)) this.search({ ...filter, [field]: { value } });
  }

  private readonly openFilter = once(async () => {
    const { tab } = this;
    const rows = tab === 'agent' ? customerRows((await waitHere(this.searchedFields())) ?? []) : applicantRows();
    openFilter({ rows, values: this.filters[tab], done: (filter) => this.search(filter) });
  });

  private readonly openCustomer = once(async ({ agentId, agentRelationId, bizId }: Customer) => {
    const url = format(router.HTTP_AGENT_DIRECTRELATIONEXIST, agentId);
    const reply = await waitHere(rest.getJSON<boolean>({ url, isAwaited: true, error: showError }));
    if (!reply) return;
    await open(`corpPages/customerDetail.html?id=${agentRelationId}&bizId=${bizId}&isDirect=${reply.data}`);
  });

  private async remove(id: number, request: () => Promise<boolean>) {
    if (!(await confirm(t('确认要删除此条客户信息么？'), { title: t('提示信息') }))) return;
    const list = this.lists[this.tab];
    const gone = this.gone[this.tab];
    gone.add(id);
    this.update();
    if (await request()) {
      toast(t('删除成功！'), 'success');
      void list.renew();
    } else {
      gone.delete(id);
      this.update();
    }
  }

  view() {
    const { tab } = this;
    const { agentList, potentialAgent, agentEdit } = ownRights();
    const isChannel = this.page.query.source === 'channel';
    const isFiltered = isSearched(this.filters[tab]);
    const typed = (text: string) => {
      this.typed = text;
      if (text) this.update();
      else this.searchFor('');
    };
    const add = () => open('corpPages/customerDetail.html?isNew=true');
    return html`
      ${navbar({
        title: t('全部客户'),
        back: isChannel,
        right: html`
          ${when(
            agentEdit && !isChannel && tab === 'agent',
            () => html`<button class="navbar-link" aria-label=${t('新增客户')} @click=${add}>${icon('plus')}</button>`,
          )}
          <button
            class="navbar-link ${isFiltered ? 'filtered' : ''}"
            aria-label=${isFiltered ? t('筛选（已设置）') : t('筛选')}
            @click=${this.openFilter}
          >
            ${icon('list-filter')}
          </button>`,
      })}
      ${when(agentList && potentialAgent, () =>
        segments<Tab>({
          items: [
            { value: 'agent', text: t('客户') },
            { value: 'potentialAgent', text: t('潜在客户') },
          ],
          value: tab,
          choose: this.show,
        }),
      )}
      ${searchBar({
        value: this.typed,
        placeholder: tab === 'agent' ? t('客户名称') : t('企业名称'),
        typed,
        entered: (text) => this.searchFor(text.trim()),
      })}
      ${tab === 'agent' ? this.customers(isFiltered) : this.applicants(isFiltered)}`;
  }

  private customers(isFiltered: boolean) {
    return pagedContent({
      list: this.lists.agent,
      rows: (customers) =>
        this.rows(
          customers,
          ({ agentRelationId }) => agentRelationId,
          (customer) => this.customer(customer),
          removeCustomer,
        ),
      empty: this.empty(isFiltered),
    });
  }

  private applicants(isFiltered: boolean) {
    return pagedContent({
      list: this.lists.potentialAgent,
      rows: (applicants) =>
        this.rows(
          applicants,
          ({ id }) => id,
          (applicant) => this.applicant(applicant),
          removeApplicant,
        ),
      empty: this.empty(isFiltered),
    });
  }

  private rows<Row>(
    rows: Row[],
    idOf: (row: Row) => number,
    draw: (row: Row) => TemplateResult,
    remove: (row: Row) => Promise<boolean>,
  ) {
    const { agentDel } = ownRights();
    const gone = this.gone[this.tab];
    return html`
      <div class="card">
        ${repeat(
          rows.filter((row) => !gone.has(idOf(row))),
          idOf,
          (row) =>
            agentDel
              ? swipeRow(draw(row), { text: t('删除'), tapped: () => this.remove(idOf(row), () => remove(row)) })
              : draw(row),
        )}
      </div>`;
  }

  private empty(isFiltered: boolean) {
    return isFiltered
      ? empty({ icon: icon('search-x'), text: t('啊哦，没有找到相关客户~'), note: t('请换个搜索条件试试') })
      : empty({ icon: icon('users-round'), text: t('啊哦，您还没有相关的客户信息～') });
  }

  private customer(customer: Customer) {
    const { name, agentCategoryName, address, relationActivate } = customer;
    const place = address && [address.province, address.city, address.area, address.address].join('');
    const isDisabled = relationActivate === false;
    const order = () => html`
      <button class="button outline small" @click=${() => orderFor(customer, { isResumable: true })}>
        ${t('代下单')}
      </button>`;
    return html`
      <div class="cell customer ${isDisabled ? 'disabled' : ''}">
        <button class="cell-text" @click=${() => this.openCustomer(customer)}>
          <span class="customer-name">${name}</span>
          <span class="cell-note pick-note">${[agentCategoryName, place].filter(Boolean).join(' | ')}</span>
        </button>
        ${isDisabled ? html`<span class="tag grey">${t('已禁用')}</span>` : when(ownRights().insteadOrder, order)}
      </div>`;
  }

  private applicant({ id, corpName, contact, mobile, status }: Applicant) {
    const approve = () => html`
      <button
        class="button outline small"
        @click=${() => open(`corpPages/customerDetail.html?id=${id}&type=review`)}
      >
        ${t('核准')}
      </button>`;
    return html`
      <div class="cell customer">
        <button class="cell-text" @click=${() => open(`pages/editPotentialAgent.html?id=${id}`)}>
          <span class="customer-name">${corpName}</span>
          <span class="cell-note pick-note">${contact} ${mobile}</span>
        </button>
        ${status ? html`<span class="tag grey">${t('已转正式')}</span>` : when(ownRights().potentialAgentApproved, approve)}
      </div>`;
  }
}
publish({ CustomerController });
