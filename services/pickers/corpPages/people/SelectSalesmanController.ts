/*
 * Picks one salesman from a list that the server filters: the keyword travels as a condition on
 * `fullName`, so a new search means another load, not a filter over the rows at hand.
 */
import { publish } from '../../../../app/pageLoader';
import { contains, fetchRows } from '../../../../app/query';
import { texts } from '../../../ui';
import { PickScreen } from '../../PickScreen';
import { active, isOfUnit, type Salesman, salesmanRow, salesmenUrl } from '../../people/salesmen';

const t = texts('services', 'selectSalesman');

export class SelectSalesmanController extends PickScreen<Salesman> {
  protected title() {
    return t('选择业务员');
  }

  protected fetch() {
    const keyword = this.keyword.trim();
    // A blank keyword adds no condition, so the list is then not narrowed by name.
    const named = keyword ? [contains('fullName', keyword)] : [];
    return fetchRows<Salesman>({ url: salesmenUrl(), conditions: [...named, ...(isOfUnit() ? [] : [active])] });
  }

  /** The server searches, once the keyword is sent or taken back. */
  protected override find(salesmen: Salesman[]) {
    return salesmen;
  }

  protected override entered() {
    void this.load();
  }

  protected override typed(text: string) {
    super.typed(text);
    // An emptied field loads at once; other text waits for `entered`.
    if (!text) void this.load();
  }

  protected row(salesman: Salesman) {
    // Compared as text, so an id of 7 matches a `selectValue` of "7".
    return { ...salesmanRow(salesman), chosen: String(salesman.id) === String(this.page.query.selectValue) };
  }

  protected result(contact: Salesman) {
    return { contact, container: this.page.query.container };
  }
}
publish({ SelectSalesmanController });
