/*
 * Shows two searchable lists under one navbar, customers and applicants, and leads from their rows
 * to details, ordering or approval. The current tab picks the filter and the list that everything
 * else works on. Choosing a tab or finishing the filter goes through `search`, which stores the
 * filter and restarts the list; the list then calls back to fetch its pages with the filter as it
 * stands at that time. The customers' filter is also kept in the cache for when the screen begins
 * anew.
 */
import { cache } from '../../app/cache';
import { publish } from '../../app/pageLoader';
import { fetchPage } from '../../app/query';
import { rest } from '../../app/rest';
import { format, router } from '../../app/router';
import { type Page, Screen } from '../../app/Screen';
import { ownRights } from '../../app/session';
import { inTime } from '../../app/utils';
import { open, waitHere } from '../../app/views';
import type { Applicant } from '../../records/joinApplication';
import { type Customer, fetchCustomers, sellerOf } from '../../services/business/customers';
import { orderFor } from '../../services/business/insteadOrder';
import { type FilterValues, isFiltered, valueIn } from '../../services/filters/filterForm';
import { filterButton, openFilter } from '../../services/filters/openFilter';
import { ahead } from '../../services/pickers/useDefines/choices';
import { DeletableList } from '../../services/screens/DeletableList';
import {
  empty,
  html,
  icon,
  keyed,
  navbar,
  nothing,
  oneAtATime,
  pagedContent,
  searchBar,
  segments,
  showError,
  texts,
  when,
} from '../../services/ui';
import { applicantConditions, customerConditions } from './customerConditions';
import { applicantRows, customerRows, loadSearchedFields } from './customerFilter';

const t = texts('corpPages', 'customer');

/**
 * Also the key into `KEYWORD`, `filters` and `lists`, so a further tab needs an entry in each of
 * them.
 */
type Tab = 'agent' | 'potentialAgent';

/** The field of each tab's filter that the search bar fills. */
const KEYWORD = { agent: 'agentKeyword', potentialAgent: 'corpName' } as const;

const SAVED = 'customerListSearchParams';

/**
 * Worked out once, so that all pages of a list have the same size even if the device is turned. A
 * screen height of 844 gives 12.98 and so 13 rows.
 */
const pageSize = Math.ceil(screen.height / 65);

interface CustomerRow {
  name: string;
  note: string;
  isDisabled?: boolean;
  /** At the right of the name: what can be done, or without `press` how the customer stands. */
  beside?: { text: string; press?: () => void } | false;
  show: () => void;
}

/**
 * Draws a row of either list. What stands beside the name is a sibling of the button that opens
 * the row, not a part of it, so pressing it doesn't open the record as well.
 */
function customerRow({ name, note, isDisabled, beside, show }: CustomerRow) {
  // False and undefined both end as an empty text, for which neither button nor tag is drawn.
  const { text = '', press } = beside || {};
  const action = press
    ? html`<button class="button outline small" @click=${press}>${text}</button>`
    : html`<span class="tag grey">${text}</span>`;
  return html`
    <div class="cell customer ${isDisabled ? 'disabled' : ''}">
      <button class="cell-text" @click=${show}>
        <span class="customer-name" data-beside=${text || nothing}>${name}</span>
        <span class="cell-note pick-note">${note}</span>
      </button>
      ${when(text, () => action)}
    </div>`;
}

/**
 * Any one of the three rights is enough.
 */
function seesApplicants(): boolean {
  const { potentialAgent, potentialAgentApproved, potentialAgentEdit } = ownRights();
  return !!(potentialAgent || potentialAgentApproved || potentialAgentEdit);
}

/** The supplier's customers, for whom a manager may order, and those who have asked to become customers. */
export class CustomerController extends Screen {
  private tab: Tab = 'agent';
  /**
   * The identity of these objects matters: `view` keys the search bar by the current one, so a new
   * object gives a new bar.
   */
  private filters: Record<Tab, FilterValues> = { agent: {}, potentialAgent: {} };
  /**
   * Set in `pageInit`, before the filter can be opened.
   */
  private searchedFields!: typeof loadSearchedFields;
  /**
   * Both lists live as long as the screen. Their callbacks read `filters` on each fetch, so a new
   * search needs a restart but no new list.
   */
  private lists = {
    agent: new DeletableList<Customer>(
      (page) => this.fetchCustomers(page),
      () => this.update(),
      {
        // A customer is deleted by the id of the relation, not by `agentId`.
        idOf: ({ agentRelationId }) => agentRelationId,
        question: () => t('确认要删除此条客户信息么？'),
        // Once the user is sure, "&isVerify=false" is appended to the same URL. Applicants have no
        // such second form.
        urlOf: ({ agentRelationId }, isSure) =>
          format(router.HTTP_AGENT_DELAGENTS, agentRelationId) + (isSure ? '&isVerify=false' : ''),
      },
    ),
    potentialAgent: new DeletableList<Applicant>(
      (page) => this.fetchApplicants(page),
      () => this.update(),
      {
        idOf: ({ id }) => id,
        question: () => t('确认要删除此条客户信息么？'),
        urlOf: ({ id }) => format(router.HTTP_AGENT_DELPOTENTIALAGENT, id),
      },
    ),
  };

  pageInit({ fromPage }: Page) {
    // The search stays when the tab begins anew, not when the user comes from elsewhere.
    const saved = fromPage?.name === 'customer' ? (cache.get(SAVED) as FilterValues | undefined) : undefined;
    // Has to come before `show`, which reads the filter of its tab and starts loading at once.
    // Only the customers' search is restored; that of the applicants begins empty.
    this.filters = { agent: saved ?? {}, potentialAgent: {} };
    this.searchedFields = ahead(loadSearchedFields);
    // Applicants come first only for a user who may see them but not the customers. With neither
    // right the tab is still 'agent'.
    this.show(seesApplicants() && !ownRights().agentList ? 'potentialAgent' : 'agent');
  }

  /** The record that was open may have changed, and others with it. */
  afterFromPageBack() {
    // The hidden list can wait, as `show` restarts it when its tab is chosen.
    void this.lists[this.tab].comeBack();
  }

  private fetchCustomers(page: number) {
    const filter = this.filters.agent;
    // Saved on fetching, so that words from the search bar, which don't pass through `search`, are
    // kept too.
    cache.set(SAVED, filter);
    return fetchCustomers({ conditions: customerConditions(filter), page, pageSize });
  }

  private fetchApplicants(page: number) {
    return fetchPage<Applicant>({
      url: router.HTTP_AGENT_GETPOTENTIALAGENTS,
      conditions: applicantConditions(this.filters.potentialAgent),
      body: { sorts: [{ name: 'createTime', order: 'desc' }] },
      page,
      pageSize,
    });
  }

  /**
   * An arrow function because `segments` gets it as a bare callback. The tab must be set first,
   * since `search` works on the current one.
   */
  private readonly show = (tab: Tab) => {
    this.tab = tab;
    this.search(this.filters[tab]);
  };

  private search(filter: FilterValues) {
    this.filters[this.tab] = filter;
    void this.lists[this.tab].restart();
  }

  private readonly openFilter = oneAtATime(async () => {
    const { tab } = this;
    // Without the tenant's own fields the others still serve, also while those are on their way.
    const known = async () => (await inTime(this.searchedFields(), 4000).catch(() => undefined)) ?? [];
    // Only customers have fields that the tenant defines, so applicants don't wait. A failure or
    // more than four seconds gives an empty array, with which the filter still opens.
    const fields = tab === 'agent' ? await waitHere(known()) : [];
    // `known` itself can't give undefined, so this is the case where `waitHere` came back without
    // a result.
    if (!fields) return;
    const rows = tab === 'agent' ? customerRows(fields) : applicantRows();
    openFilter({ rows, values: this.filters[tab], done: (filter) => this.search(filter) });
  });

  private readonly openCustomer = oneAtATime(async ({ agentId, agentRelationId, bizId }: Customer) => {
    const url = format(router.HTTP_AGENT_DIRECTRELATIONEXIST, agentId);
    const reply = await waitHere(rest.getJSON<boolean>({ url, isAwaited: true, error: showError }));
    // Tests the reply, not its data: an answer of false is valid too and goes on as
    // "isDirect=false".
    if (!reply) return;
    await open(`corpPages/customerDetail.html?id=${agentRelationId}&bizId=${bizId}&isDirect=${reply.data}`);
  });

  view() {
    const { tab } = this;
    const { agent, potentialAgent } = this.lists;
    const rights = ownRights();
    const mayDelete = !!rights.agentDel;
    const isChannel = this.page.query.source === 'channel';
    const filter = this.filters[tab];
    const isSearched = isFiltered(filter);
    // What was typed and not sent goes with the tab or the filter.
    const search = searchBar({
      value: valueIn(filter, KEYWORD[tab]),
      placeholder: tab === 'agent' ? t('客户名称') : t('企业名称'),
      // Changes the filter in place instead of replacing it. Its identity stays, so the bar in
      // which the user is typing isn't built anew.
      entered: (value) => {
        filter[KEYWORD[tab]] = { value };
        void this.lists[tab].restart();
      },
    });
    const add = () => open('corpPages/customerDetail.html?isNew=true');
    return html`
      ${navbar({
        title: t('全部客户'),
        right: html`
          ${when(
            rights.agentEdit && !isChannel && tab === 'agent',
            () => html`<button class="navbar-link" aria-label=${t('新增客户')} @click=${add}>${icon('plus')}</button>`,
          )}
          ${filterButton(this.openFilter, isSearched)}`,
      })}
      ${when(rights.agentList && seesApplicants(), () =>
        segments<Tab>({
          items: [
            { value: 'agent', text: t('客户') },
            { value: 'potentialAgent', text: t('潜在客户') },
          ],
          value: tab,
          choose: this.show,
        }),
      )}
      ${keyed(filter, search)}
      ${
        tab === 'agent'
          ? pagedContent({
              list: agent,
              rows: (rows) => agent.card(rows, (customer) => this.customer(customer), mayDelete),
              empty: this.empty(isSearched),
            })
          : pagedContent({
              list: potentialAgent,
              rows: (rows) => potentialAgent.card(rows, (applicant) => this.applicant(applicant), mayDelete),
              empty: this.empty(isSearched),
            })
      }`;
  }

  /**
   * After a search the text suggests other conditions; without one there are simply no records
   * yet.
   */
  private empty(isSearched: boolean) {
    return isSearched
      ? empty({ icon: icon('search-x'), text: t('啊哦，没有找到相关客户~'), note: t('请换个搜索条件试试') })
      : empty({ icon: icon('users-round'), text: t('啊哦，您还没有相关的客户信息～') });
  }

  private customer(customer: Customer) {
    const { name, agentCategoryName, address, relationActivate } = customer;
    // `join` turns missing parts into nothing, so an address with only city and area still reads
    // well. Without any address `place` is dropped from the note.
    const place = address && [address.province, address.city, address.area, address.address].join('');
    // Only an explicit false disables; a customer without this field counts as active.
    const isDisabled = relationActivate === false;
    const order = { text: t('代下单'), press: () => orderFor(customer, { isResumable: true }) };
    // For a disabled customer the tag takes the place of the order button, whatever the rights,
    // but the record can still be opened.
    return customerRow({
      name,
      note: [sellerOf(customer), agentCategoryName, place].filter(Boolean).join(' | '),
      isDisabled,
      beside: isDisabled ? { text: t('已禁用') } : ownRights().insteadOrder && order,
      show: () => this.openCustomer(customer),
    });
  }

  private applicant({ id, corpName, contact, mobile, status }: Applicant) {
    const approve = { text: t('核准'), press: () => open(`corpPages/customerDetail.html?id=${id}&type=review`) };
    // Any truthy `status` shows the applicant as accepted and takes the approval button away.
    // Approval leads to the customer's page, a tap on the row to the applicant's own.
    return customerRow({
      name: corpName,
      note: [contact, mobile].filter(Boolean).join(' '),
      beside: status ? { text: t('已转正式') } : ownRights().potentialAgentApproved && approve,
      show: () => open(`pages/editPotentialAgent.html?id=${id}`),
    });
  }
}
publish({ CustomerController });
