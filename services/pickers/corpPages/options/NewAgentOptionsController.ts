/*
 * Offers one kind of master data as a searchable list, for a single choice or for several. The
 * query decides the kind, the mode and the ticks at the start; fetch turns the reply into rows,
 * and row marks those whose id is ticked. In single mode a tap is left to the base class, while
 * with several it only toggles a tick, and the button at the foot hands back the result.
 */
import { publish } from '../../../../app/pageLoader';
import { rest } from '../../../../app/rest';
import type { Page } from '../../../../app/Screen';
import { back } from '../../../../app/views';
import { bottomButton, nothing, type PickRow, texts } from '../../../ui';
import { anything, toSearch } from '../../keyword';
import { PickScreen } from '../../PickScreen';
import { active, type Salesman, salesmanRow, salesmenUrl } from '../../people/salesmen';
import { type OptionRow, oneChoice, optionKinds, severalChoices, toRows, toTicks } from './kinds';

const t = texts('services', 'newAgentOptions');

/** The master data that the forms of the supplier choose from. `type` in the address names the kind. */
export class NewAgentOptionsController extends PickScreen<OptionRow> {
  private type = '';
  private isSeveral = false;
  private ticks = new Set<string>();
  private finds = anything;

  override pageInit(page: Page) {
    this.type = page.query.type ?? '';
    // Salesmen are chosen one at a time, even if the opener asks for several.
    this.isSeveral = Boolean(page.query.mulit) && this.type !== 'salesman';
    this.ticks = toTicks(page.query.selectValue);
    this.finds = anything;
    super.pageInit(page);
  }

  protected title() {
    return optionKinds()[this.type]?.title ?? '';
  }

  protected async fetch() {
    const url = optionKinds()[this.type]?.url;
    // An unknown kind, or one without a url, gives an empty list and sends no request. A missing
    // reply below gives undefined instead, which keeps the two cases apart.
    if (!url) return [];
    const reply = await this.ask(url);
    if (!reply) return undefined;
    const { isOptional, names } = this.page.query;
    const none = isOptional ? [{ text: t('无'), item: {} }] : [];
    const rows = toRows(this.type, reply.data);
    // Ticked ids that the list lacks are added at the end when names were given. With ticks 3 and
    // 8, rows holding only 3 and names {8: 'A'}, a row 'A' with id 8 follows; without a name the
    // id itself is shown.
    const unlisted = names ? [...this.ticks].filter((tick) => !rows.some(({ id }) => id === tick)) : [];
    return [...none, ...rows, ...unlisted.map((id) => ({ id, text: names[id] ?? id, item: {} }))];
  }

  private ask(url: string) {
    switch (this.type) {
      case 'stocks':
        return rest.postData({ url, params: { useAuth: true, ...this.page.query.params } });
      case 'salesman':
        return rest.postData({
          url: salesmenUrl(),
          params: { data: { conditions: [active], pager: { pageIndex: 1, pageSize: 999 } } },
        });
      default:
        return rest.getJSON({ url, params: { pageSize: 999 }, isAwaited: true });
    }
  }

  protected override find(rows: OptionRow[]) {
    return rows.filter(({ text }) => this.finds(text ?? ''));
  }

  protected override typed(text: string) {
    // The previous filter is handed in along with the text, and the new one is stored before the
    // base class reacts to the typing.
    this.finds = toSearch(text, this.finds);
    super.typed(text);
  }

  protected row({ id, text, item }: OptionRow): Omit<PickRow, 'key'> {
    const look = this.type === 'salesman' ? salesmanRow(item as unknown as Salesman) : { name: text ?? '' };
    // The row without an id shows as chosen only while nothing is ticked.
    return {
      ...look,
      chosen: id === undefined ? this.page.query.isOptional && this.ticks.size === 0 : this.ticks.has(id),
    };
  }

  protected override choose(row: OptionRow) {
    if (!this.isSeveral) {
      super.choose(row);
      return;
    }
    // Set.delete answers true if the id was there, so a ticked row is unticked and any other is
    // added. A row without an id changes nothing.
    if (row.id && !this.ticks.delete(row.id)) this.ticks.add(row.id);
    this.update();
  }

  protected result(row: OptionRow) {
    return oneChoice(this.type, row);
  }

  protected override list() {
    return super.list(this.isSeveral);
  }

  protected override foot() {
    const confirm = () => back(severalChoices(this.type, this.items ?? [], this.ticks));
    // No button until the rows have arrived, because the result is built from them.
    if (!this.isSeveral || !this.items) return nothing;
    return bottomButton(t('确定'), confirm);
  }
}
publish({ NewAgentOptionsController });
