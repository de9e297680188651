import { publish } from '../../../../app/pageLoader';
import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { texts } from '../../../ui';
import { PickScreen } from '../../PickScreen';
import { onePage } from '../../people/salesmen';

const t = texts('services', 'selectClients');

interface Client {
  agentId: number;
  name: string;
}

export class SelectClientsController extends PickScreen<Client> {
  protected title() {
    return t('选择客户');
  }

  protected override emptyText() {
    return t('啊哦~还没有相关的信息');
  }

  protected async fetch() {
    const reply = await rest.postData<{ content?: Client[] } | null>({
      url: router.HTTP_AGENT_AGENTS,
      params: { pager: onePage },
    });
    return reply && (reply.data?.content ?? []);
  }

  protected row({ name }: Client) {
    return { name };
  }

  protected result(client: Client) {
    return { client, container: this.page.query.container };
  }
}
publish({ SelectClientsController });
