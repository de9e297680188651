/*
 * Lets a manager pick a customer from a paged list, either the usual ones or all of them with a
 * search. Tabs and search box both go through show, which sets the two filters and restarts the
 * list; the list then calls fetchPage, which reads those filters. What a pick does depends on who
 * opened the screen: a bill form gets the customer handed back, otherwise the manager starts
 * ordering for him.
 */
import { publish } from '../../../app/pageLoader';
import { containsInAny, equals } from '../../../app/query';
import { Screen } from '../../../app/Screen';
import { session } from '../../../app/session';
import { back } from '../../../app/views';
import { type Customer, fetchCustomers, sellerOf } from '../../business/customers';
import { orderFor } from '../../business/insteadOrder';
import {
  empty,
  html,
  icon,
  keyed,
  navbar,
  PagedList,
  pagedContent,
  pagedRows,
  pickCell,
  searchBar,
  segments,
  texts,
} from '../../ui';

const t = texts('services', 'chooseClient');

/**
 * Screens under 900 high load 10 rows; taller ones load one per 65 of height, rounded up, so 932
 * gives 15.
 */
const pageSize = screen.height < 900 ? 10 : Math.ceil(screen.height / 65);

/** The manager orders for him already. */
function isInUse({ agentId, agentRelationId }: Customer): boolean {
  const { insteadAgent } = session;
  // Both ids have to match. With no customer in use, the first comparison fails for a customer
  // that has an agentId, and the second is not reached.
  return agentId === insteadAgent?.agentId && agentRelationId === insteadAgent.agentRelationId;
}

/** A customer to order for or, asked by a form, to fill it in. */
export class ChooseClientController extends Screen {
  /** Those for whom the manager orders most: the first page, and no further. */
  private isUsual = true;
  private searched = '';
  private list = new PagedList<Customer>(
    (page) => this.fetchPage(page),
    () => this.update(),
  );

  pageInit() {
    this.show(true);
  }

  private async fetchPage(page: number) {
    const conditions = [equals('activate', true), equals('isContainOrg', true)];
    if (this.searched) conditions.push(...containsInAny(['agent.name', 'agent.code'], this.searched));
    const found = await fetchCustomers({ conditions, page, pageSize });
    // On the usual tab the total is cut to the rows received, so the list sees nothing left to
    // load: 10 rows out of 240 are reported as a total of 10. A missing reply is passed on as it
    // is.
    return found && this.isUsual ? { ...found, total: found.rows.length } : found;
  }

  /**
   * The filters must be set before the restart, since fetchPage reads them. Leaving out searched
   * clears the earlier search, which is what a change of tab does.
   */
  private show(isUsual: boolean, searched = '') {
    this.isUsual = isUsual;
    this.searched = searched;
    void this.list.restart();
  }

  private choose(customer: Customer) {
    // The flag comes from the address of the page, so it is compared as the text 'true'.
    if (this.page.query.fromCorpNewBill !== 'true') {
      // Picking the customer already in use just goes back, without starting the order again.
      void (isInUse(customer) ? back() : orderFor(customer));
      return;
    }
    const { agentId, bizId, name, agentRelationId } = customer;
    void back({ id: agentId, bizId, cName: name, relationId: agentRelationId });
  }

  view() {
    // What was typed and not sent goes with the tab.
    const search = searchBar({
      value: this.searched,
      placeholder: t('输入客户名称'),
      // A search always moves to the tab with all customers, even when it was typed on the usual
      // one.
      entered: (text) => this.show(false, text),
    });
    const tabs = segments({
      items: [
        { value: true, text: t('常用客戶') },
        { value: false, text: t('全部客戶') },
      ],
      value: this.isUsual,
      choose: (isUsual) => this.show(isUsual),
    });
    const rows = (customers: Customer[]) => html`
      <div class="card">
        ${pagedRows(
          customers,
          ({ agentRelationId }) => agentRelationId,
          (customer) => {
            const { agentCategoryName, agentAreaName } = customer;
            const note = [sellerOf(customer), agentCategoryName, agentAreaName].filter(Boolean).join(' | ');
            const chosen = isInUse(customer);
            return pickCell({ key: customer, name: customer.name, note, chosen }, () => this.choose(customer));
          },
        )}
      </div>`;
    const { click, fromCorpNewBill } = this.page.query;
    return html`
      ${navbar({ title: t('选择客户'), back: Boolean(click || fromCorpNewBill) })}
      ${keyed(this.isUsual, search)}
      ${tabs}
      ${pagedContent({
        list: this.list,
        rows,
        empty: empty({ icon: icon('search-x'), text: t('啊哦，没有找到相关客户~') }),
        end: this.isUsual ? '' : undefined,
      })}`;
  }
}
publish({ ChooseClientController });
