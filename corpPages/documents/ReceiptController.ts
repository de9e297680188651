/*
 * Lists the supplier's money documents: the user's rights decide which kinds are offered, each
 * kind brings its own tabs and query, and the parent screen adds the organisations.
 */
import { publish } from '../../app/pageLoader';
import { ownRights } from '../../app/session';
import { moneyTypes } from './moneyTypes';
import { SupplierDocumentsScreen } from './SupplierDocumentsScreen';
import { visibleMoney } from './visibleTypes';

/** What customers have paid, and what they get back. */
export class ReceiptController extends SupplierDocumentsScreen {
  protected readonly memory = 'receiptListSearchParams';

  protected documentTypes() {
    return visibleMoney(ownRights()).map((key) => moneyTypes[key]());
  }
}
publish({ ReceiptController });
