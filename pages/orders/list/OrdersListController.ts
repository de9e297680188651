/*
 * Sets up the list screen for a customer's documents: which types it offers, which suppliers can
 * be chosen and how a search is narrowed. One OrderRows object lives as long as the screen and
 * reaches back to it through two callbacks.
 */
import { publish } from '../../../app/pageLoader';
import { session } from '../../../app/session';
import { fetchSellers } from '../../../services/business/sellers';
import { DocumentListScreen } from '../../../services/documents/list/DocumentListScreen';
import type { DocumentType } from '../../../services/documents/list/documentType';
import { documentTypes } from './documentTypes';
import { OrderRows } from './OrderRows';

/** All documents of a customer. */
export class OrdersListController extends DocumentListScreen {
  protected readonly memory = 'orderListSearchParams';
  protected readonly period = 'quarter';
  private readonly orders = new OrderRows({
    update: () => this.update(),
    renew: () => this.renew(),
  });

  protected documentTypes(asked?: string) {
    return documentTypes(this.orders, asked);
  }

  protected async sellersToChoose() {
    if (!session.context?.isShowOrgs) return [];
    const { insteadAgent } = session;
    const sellers = (await fetchSellers({ quiet: true })) ?? [];
    // While a manager orders for a customer, the one supplier with that customer's bizId is left.
    // Otherwise the whole list stays.
    return sellers.filter(({ id }) => !insteadAgent || id === insteadAgent.bizId);
  }

  protected scopeOf(_: DocumentType, bizId?: number) {
    return { bizId, orgId: session.insteadAgent?.orgId };
  }
}
publish({ OrdersListController });
