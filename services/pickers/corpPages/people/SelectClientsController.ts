/*
 * Lists the rows of the agents endpoint, asked for without conditions, and turns the picked one
 * into a result whose `client` field is what `chooseCustomer` unwraps.
 */
import { publish } from '../../../../app/pageLoader';
import { fetchRows } from '../../../../app/query';
import { router } from '../../../../app/router';
import { texts } from '../../../ui';
import { PickScreen } from '../../PickScreen';
import type { ListedCustomer } from '../../people/chooseCustomer';

const t = texts('services', 'selectClients');

export class SelectClientsController extends PickScreen<ListedCustomer> {
  protected title() {
    return t('选择客户');
  }

  protected override emptyText() {
    return t('啊哦~还没有相关的信息');
  }

  protected fetch() {
    return fetchRows<ListedCustomer>({ url: router.HTTP_AGENT_AGENTS, conditions: [] });
  }

  protected row({ name }: ListedCustomer) {
    return { name };
  }

  /**
   * `container` goes back just as the opener put it in the page's query.
   */
  protected result(client: ListedCustomer) {
    return { client, container: this.page.query.container };
  }
}
publish({ SelectClientsController });
