import { publish } from '../../../app/pageLoader';
import { rest } from '../../../app/rest';
import { router } from '../../../app/router';
import { session } from '../../../app/session';
import { DocumentListScreen, type Seller } from '../../../services/documents/list/DocumentListScreen';
import type { DocumentType } from '../../../services/documents/list/documentType';
import { showError } from '../../../services/ui';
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

  protected async fetchSellers() {
    if (!session.context?.isShowOrgs) return [];
    const url = router.HTTP_ORGINAZATION_GETLIST;
    const reply = await rest.getJSON<Seller[] | null>({ url, error: showError });
    const { insteadAgent } = session;
    return (reply?.data ?? []).filter(({ id }) => !insteadAgent || id === insteadAgent.bizId);
  }

  protected scopeOf(_: DocumentType, bizId?: number) {
    return { bizId, orgId: session.insteadAgent?.orgId };
  }
}
publish({ OrdersListController });
