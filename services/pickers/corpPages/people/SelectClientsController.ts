import { publish } from '../../../../app/pageLoader';
import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { texts } from '../../../ui';
import { PickScreen } from '../../PickScreen';
import type { ListedCustomer } from '../../people/chooseCustomer';
import { onePage } from '../../people/salesmen';

const t = texts('services', 'selectClients');

export class SelectClientsController extends PickScreen<ListedCustomer> {
  protected title() {
    return t('选择客户');
  }

  protected override emptyText() {
    return t('啊哦~还没有相关的信息');
  }

  protected async fetch() {
    const reply = await rest.postData<{ content?: ListedCustomer[] } | null>({
      url: router.HTTP_AGENT_AGENTS,
      params: { pager: onePage },
    });
    return reply && (reply.data?.content ?? []);
  }

  protected row({ name }: ListedCustomer) {
    return { name };
  }

  protected result(client: ListedCustomer) {
    return { client, container: this.page.query.container };
  }
}
publish({ SelectClientsController });
