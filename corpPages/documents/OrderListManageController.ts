import { cache } from '../../app/cache';
import { publish } from '../../app/pageLoader';
import type { Page } from '../../app/Screen';
import { settings } from '../../app/settings';
import { canPrint } from '../../services/printing/printDeliveries';
import { documentTypes } from './documentTypes';
import { SupplierDocumentsScreen } from './SupplierDocumentsScreen';

/** What a deployment shows first on terminals that print. */
function usualSearch() {
  const { orderType, currentNav } = (canPrint() && settings.runtime.pageConfig?.orderListManage?.default) || {};
  return { selectedOrderType: orderType, orderState: currentNav };
}

/** All documents of the supplier. */
export class OrderListManageController extends SupplierDocumentsScreen {
  protected readonly memory = 'orderManageSearchParams';

  override pageInit(page: Page) {
    // The home screen leads to what waits there: once.
    const preset = cache.get('orderListSearchParamsOnce');
    cache.del('orderListSearchParamsOnce');
    cache.set(this.memory, preset ?? cache.get(this.memory) ?? usualSearch());
    super.pageInit(page);
  }

  protected documentTypes(asked?: string) {
    return documentTypes(asked);
  }
}
publish({ OrderListManageController });
