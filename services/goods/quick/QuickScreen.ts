import { Screen } from '../../../app/Screen';
import { pricesHidden } from '../../../app/session';
import { leastOf, type QuantityPair, type QuantityProblem, startPair } from '../../../records/quantityPair';
import { toast } from '../../ui';
import { fetchUnitPrice } from '../catalogueRequests';
import { type PickedSku, QuickSelection } from './QuickSelection';
import type { QuickSku } from './quickProducts';
import type { QuickActions, QuickLook, QuickView } from './quickRows';

/** A screen on which quantities are tapped down a list of products. */
export abstract class QuickScreen extends Screen implements QuickActions {
  protected selected = new QuickSelection();
  protected opened?: string;
  /** For whom the goods are, where a manager looks at them. */
  protected agentId?: number;

  protected abstract look(): QuickLook;
  /** What the user is told about a quantity that can't be; `least` is the least that can. */
  protected abstract problemText(problem: QuantityProblem, tapped: boolean, least: number): string;

  protected selectionChanged() {
    this.update();
  }

  add(sku: QuickSku) {
    this.enter(sku, startPair(sku.rules));
    void this.getPrice(sku);
  }

  openField(sku: QuickSku) {
    this.opened = sku.key;
    this.update();
  }

  enter(sku: QuickSku, quantity: QuantityPair) {
    this.selected.set(sku, quantity);
    this.selectionChanged();
  }

  leave(sku: QuickSku, problem: QuantityProblem | undefined, tapped: boolean) {
    const told = problem && this.problemText(problem, tapped, leastOf(sku.rules));
    if (told) toast(told, 'tips');
    if (problem === 'missing') {
      this.selected.del(sku);
      this.selectionChanged();
      return;
    }
    void this.getPrice(sku);
  }

  /** Asks what the SKU costs at its quantity. A presale has one price for all. */
  protected async getPrice(sku: QuickSku) {
    const picked = this.selected.find(sku);
    if (!picked || picked.presaleId || pricesHidden() || !this.look().prices) return;
    await this.fetchPrice(picked);
  }

  protected async fetchPrice(picked: PickedSku) {
    const { selected } = this;
    const price = await fetchUnitPrice(picked.product, picked.record.id, picked.quantity.main, this.agentId);
    if (price === undefined) return;
    selected.setPrice(picked, price ?? picked.record.fSalePrice ?? 0);
    this.update();
  }

  protected rowView(isNarrow: boolean): QuickView {
    return {
      selected: this.selected,
      opened: this.opened,
      actions: this,
      look: this.look(),
      isNarrow,
      agentId: this.agentId,
    };
  }
}
