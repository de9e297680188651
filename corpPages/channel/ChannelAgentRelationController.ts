/*
 * Shows trade relations in two tabs with a filter, and leads from a row to the relation's form or
 * to an order placed for its customer. The list's fetch reads tab and filter afresh for each page
 * it loads, so whoever changes one of them sets the field first and restarts the list afterwards.
 * The views module drives the screen: pageInit when a page begins, afterFromPageBack whenever it
 * comes into view.
 */
import { publish } from '../../app/pageLoader';
import { fetchPage } from '../../app/query';
import { router } from '../../app/router';
import { type Page, Screen } from '../../app/Screen';
import { ownRights } from '../../app/session';
import { showTabbar } from '../../app/shell/tabs';
import { open } from '../../app/views';
import type { AgentRelation } from '../../records/agentRelation';
import { orderFor } from '../../services/business/insteadOrder';
import { type FilterValues, isFiltered } from '../../services/filters/filterForm';
import { filterButton, openFilter } from '../../services/filters/openFilter';
import { DeletableList } from '../../services/screens/DeletableList';
import { empty, html, icon, navbar, pagedContent, segments, texts, toast, when } from '../../services/ui';
import { relationRows } from './relationFilter';
import { deletionUrl, type RelationTab, relationConditions } from './relations';

const t = texts('corpPages', 'channelAgentRelation');

/**
 * A low screen gets a fixed 10 rows, a higher one as many as fill it at 88 pixels a row, rounded
 * up: 800 gives 10, 1000 gives 1000 / 88 = 11.4, so 12.
 */
const pageSize = screen.height < 900 ? 10 : Math.ceil(screen.height / 88);

/** Who trades with whom on the supplier's platform. */
export class ChannelAgentRelationController extends Screen {
  private tab: RelationTab = 'platform';
  private filter: FilterValues = {};
  private list = new DeletableList<AgentRelation>(
    (page) =>
      fetchPage({
        url: router.HTTP_AGENT_AGENTRELATIONS,
        conditions: relationConditions(this.tab, this.filter),
        page,
        pageSize,
      }),
    () => this.update(),
    {
      idOf: ({ id }) => id,
      question: () => t('确认要删除此交易关系么？'),
      done: () => t('删除成功'),
      urlOf: ({ id }, isSure) => deletionUrl(id, isSure),
    },
  );

  pageInit({ query }: Page) {
    // Opened by a link, the page stands alone.
    if (query.noback) showTabbar(false);
    // The controller outlives its pages, so a filter from an earlier opening would still be set
    // here. It has to be emptied before show, which restarts the list with it.
    this.filter = {};
    this.show('platform');
  }

  /**
   * Runs on the first opening too, straight after pageInit, because a page that begins also
   * arrives. There comeBack follows directly on restart.
   */
  afterFromPageBack() {
    void this.list.comeBack();
  }

  /**
   * An arrow field, since the segments get it as a bare callback and it still needs this.
   */
  private readonly show = (tab: RelationTab) => {
    this.tab = tab;
    void this.list.restart();
  };

  private readonly openFilter = () =>
    openFilter({
      rows: relationRows(),
      values: this.filter,
      done: (filter) => {
        this.filter = filter;
        void this.list.restart();
      },
    });

  private order(relation: AgentRelation) {
    // The relation's own id moves to agentRelationId and agentName to name, as the order takes a
    // customer: id 7 of "Li" becomes agentRelationId 7, name "Li". The other fields stay, id among
    // them.
    const customer = { ...relation, agentRelationId: relation.id, name: relation.agentName };
    if (ownRights().insteadOrder) void orderFor(customer, { isRelationOrder: true });
    else toast(t('没有代下单的权限'), 'tips');
  }

  view() {
    const { list, tab, filter } = this;
    const isSearched = isFiltered(filter);
    const add = () => open('corpPages/editAgentRelation.html?isNew=true');
    return html`
      ${navbar({
        title: t('渠道交易关系'),
        back: !this.page.query.noback,
        right: html`
          <button class="navbar-link" aria-label=${t('新增交易关系')} @click=${add}>${icon('plus')}</button>
          ${filterButton(this.openFilter, isSearched)}`,
      })}
      ${segments<RelationTab>({
        items: [
          { value: 'platform', text: t('平台') },
          { value: 'biz', text: t('经销商') },
        ],
        value: tab,
        choose: this.show,
      })}
      ${pagedContent({
        list,
        rows: (relations) =>
          list.card(relations, (relation) => this.row(relation), !!ownRights().channeltransactionDel),
        empty: empty({
          icon: icon('handshake'),
          text: t('啊哦，没有找到相关信息~'),
          note: isSearched ? t('请换个搜索条件试试') : undefined,
        }),
      })}`;
  }

  private row(relation: AgentRelation) {
    const { agentName, bizName, orgName, activate } = relation;
    // The form starts from this very record instead of loading it, and knows by currentAgent that
    // it edits; the plus button's address carries isNew instead.
    const show = () => open('corpPages/editAgentRelation.html', { currentAgent: relation });
    return html`
      <div class="cell customer ${activate ? '' : 'disabled'}">
        <button class="cell-text" @click=${show}>
          <span class="customer-name" data-beside=${activate ? t('代下单') : t('已禁用')}>${agentName}</span>
          <span class="cell-note pick-note">${t('商家：')}${bizName}</span>
          ${when(orgName, () => html`<span class="cell-note pick-note">${t('销售组织：')}${orgName}</span>`)}
        </button>
        ${
          activate
            ? html`<button class="button outline small" @click=${() => this.order(relation)}>${t('代下单')}</button>`
            : html`<span class="tag grey">${t('已禁用')}</span>`
        }
      </div>`;
  }
}
publish({ ChannelAgentRelationController });
