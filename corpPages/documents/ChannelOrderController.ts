import { publish } from '../../app/pageLoader';
import { ownRights, session } from '../../app/session';
import { DocumentListScreen } from '../../services/documents/list/DocumentListScreen';
import type { DocumentType } from '../../services/documents/list/documentType';
import { channelTypes } from './channelTypes';
import { visibleInChannel } from './visibleTypes';

/** What others have sold on the supplier's platform, to look at. */
export class ChannelOrderController extends DocumentListScreen {
  protected readonly memory = 'orderListSearchParams';
  protected readonly period = 'month';

  protected documentTypes(asked?: string) {
    return visibleInChannel(ownRights(), asked).map((key) => channelTypes[key]());
  }

  protected async sellersToChoose() {
    return [];
  }

  /** Orders follow the organisation that the manager has chosen on his home screen. */
  protected scopeOf({ key }: DocumentType) {
    return { orgId: key === 'salesOrder' ? session.context?.currentOrg?.id : undefined };
  }
}
publish({ ChannelOrderController });
