import { publish } from '../../app/pageLoader';
import { equals } from '../../app/query';
import { Screen } from '../../app/Screen';
import { type Customer, fetchCustomers } from '../../services/business/customers';
import { orderFor } from '../../services/business/insteadOrder';
import {
  empty,
  html,
  icon,
  navbar,
  nothing,
  PagedList,
  pagedContent,
  repeat,
  searchBar,
  texts,
} from '../../services/ui';

const t = texts('corpPages', 'customer');

const PAGE_SIZE = 20;

/** The supplier's customers, for whom a manager may order. */
export class CustomerController extends Screen {
  private keyword = '';
  private searched = '';
  private list = new PagedList<Customer>(
    (page) => this.fetchPage(page),
    () => this.update(),
  );

  pageInit() {
    this.keyword = '';
    this.searched = '';
    void this.list.restart();
  }

  private fetchPage(page: number) {
    const conditions = [equals('isContainOrg', true)];
    return fetchCustomers({ conditions, keyword: this.searched, page, pageSize: PAGE_SIZE });
  }

  private search(keyword: string) {
    if (keyword === this.searched) return;
    this.searched = keyword;
    void this.list.restart();
  }

  view() {
    const typed = (text: string) => {
      this.keyword = text;
      this.update();
      if (!text) this.search('');
    };
    const rows = (customers: Customer[]) => html`
      <div class="card">${repeat(
        customers,
        (customer) => customer.agentRelationId,
        (customer) => this.row(customer),
      )}</div>`;
    return html`
      ${navbar({ title: t('全部客户'), back: false })}
      ${searchBar({ value: this.keyword, placeholder: t('客户名称'), typed, entered: (text) => this.search(text.trim()) })}
      ${pagedContent({
        list: this.list,
        rows,
        empty: this.searched
          ? empty({ icon: icon('search-x'), text: t('啊哦，没有找到相关客户~'), note: t('请换个搜索条件试试') })
          : empty({ icon: icon('users-round'), text: t('啊哦，您还没有相关的客户信息～') }),
      })}`;
  }

  private row(customer: Customer) {
    const { name, agentCategoryName, address, relationActivate } = customer;
    const place = address && [address.province, address.city, address.area, address.address].join('');
    const order = () => orderFor(customer, { isResumable: true });
    return html`
      <div class="cell customer ${relationActivate === false ? 'disabled' : ''}">
        <div class="cell-text">
          <div class="customer-name">${name}</div>
          ${agentCategoryName ? html`<div class="cell-note">${agentCategoryName}</div>` : nothing}
          ${place ? html`<div class="cell-note">${place}</div>` : nothing}
        </div>
        ${
          relationActivate === false
            ? html`<span class="tag grey">${t('已禁用')}</span>`
            : html`<button class="button outline small" @click=${order}>${t('代下单')}</button>`
        }
      </div>`;
  }
}
publish({ CustomerController });
