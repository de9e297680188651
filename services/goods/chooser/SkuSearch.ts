import { option } from '../../../app/options';
import type { ProductSku, SpecGroup, SpecItem } from '../../../records/product';
import {
  firstChoice,
  hasNoChoice,
  isComplete,
  type SpecChoice,
  skuOf,
  skusWith,
  toggleItem,
} from '../../../records/specMatrix';
import { chips, html, segments, type TemplateResult, texts, toast } from '../../ui';
import { showProductTips } from '../productTips';
import type { SkuInfo } from './skuInfo';

const t = texts('services', 'skuSearch');

interface SkuSearchOptions {
  /** The items that are chosen from the start. */
  speciIds?: string;
  /** Where groups are shown one at a time, a chosen item doesn't lead to the next one. */
  staysInGroup?: boolean;
  /** Another item has been chosen. */
  changed: () => void;
  /** Draws it again. */
  update: () => void;
}

/** Leads to one SKU of a product by choosing its specifications. */
export class SkuSearch {
  private readonly groups: SpecGroup[];
  private choice: SpecChoice;
  /** The group in view, where the tenant shows one at a time. */
  private tab = 0;

  constructor(
    private readonly product: SkuInfo,
    private readonly options: SkuSearchOptions,
  ) {
    this.groups = product.hasSpecs ? (product.lsSpecs ?? []) : [];
    this.choice = firstChoice(this.groups, options.speciIds);
    this.warn();
  }

  /** Absent until every group has its item, and when no SKU has them all. */
  get sku(): ProductSku | undefined {
    return skuOf(this.product.lsProductSkus, this.groups, this.choice);
  }

  get hasNoChoice(): boolean {
    return hasNoChoice(this.groups);
  }

  /** The one tied to what has been chosen; the last in the list counts. */
  get picture(): string | undefined {
    const chosen = Object.values(this.choice);
    const { lsSpecAlbums = [], imgUrl } = this.product;
    const isChosen = ({ speciItemId }: { speciItemId: string | number }) =>
      `${speciItemId}`.split(';').some((id) => chosen.includes(Number(id)));
    return lsSpecAlbums.filter(isChosen).at(-1)?.imgUrl ?? imgUrl;
  }

  private warn() {
    const { groups, choice } = this;
    if (groups.length > 0 && isComplete(groups, choice) && !this.sku) toast(t('该商品不可售！'), 'tips');
  }

  private tapItem(groupId: number, itemId: number) {
    this.choice = toggleItem(this.choice, groupId, itemId);
    const { staysInGroup, changed } = this.options;
    if (groupId in this.choice && !staysInGroup && this.tab < this.groups.length - 1) this.tab += 1;
    this.warn();
    changed();
  }

  view(): TemplateResult {
    const { groups, tab } = this;
    if (!option('SKUSHOWMETHOD') || groups.length === 0) {
      return html`${groups.map((group) => html`<section><h3>${group.cName}</h3>${this.items(group)}</section>`)}`;
    }
    const chosenIn = ({ id, lsSpecItem }: SpecGroup) => lsSpecItem.find((item) => item.id === this.choice[id]);
    const tabs = segments({
      items: groups.map((group, value) => ({ value, text: chosenIn(group)?.cSpecItemName ?? group.cName })),
      value: tab,
      choose: (index) => {
        this.tab = index;
        this.options.update();
      },
    });
    return html`${tabs}<section>${this.items(groups[tab]!)}</section>`;
  }

  /** What doesn't go with the other groups' choice can't be chosen, and what is sold out says so. */
  private items({ id: groupId, lsSpecItem }: SpecGroup) {
    const { choice, product } = this;
    const item = ({ id, cSpecItemName }: SpecItem) => {
      const skus = skusWith(product.lsProductSkus, choice, groupId, id);
      const tips = skus.map((sku) => showProductTips(sku.productTip));
      return {
        value: id,
        text: cSpecItemName,
        disabled: skus.length === 0 && choice[groupId] !== id,
        note: tips.every(Boolean) ? tips[0] : undefined,
      };
    };
    return chips({
      items: lsSpecItem.map(item),
      isOn: (id) => choice[groupId] === id,
      tapped: (id) => this.tapItem(groupId, id),
    });
  }
}
