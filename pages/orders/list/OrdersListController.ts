import { publish } from '../../../app/pageLoader';
import { DocumentListScreen } from '../../../services/documents/list/DocumentListScreen';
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
}
publish({ OrdersListController });
