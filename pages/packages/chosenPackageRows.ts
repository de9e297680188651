/*
 * Lists the chosen SKUs under the name of their package, each in a row that can be swiped to
 * delete it. Removal is left to the caller's function, which receives the package and the SKU.
 */
import { goodsLine } from '../../services/goods/goodsLine';
import { masked, orWording } from '../../services/goods/productView';
import { promotionTag } from '../../services/goods/promotions/promotionsLink';
import { html, repeat, swipeRow, type TemplateResult, texts } from '../../services/ui';
import { lineTotal, type PackageChoice, type PackageSku } from './PackageChoice';
import type { PackageSelection } from './PackageSelection';

const t = texts('pages', 'chosenPackageRows');

/**
 * Two cartons of 6 bottles read as 2 in cartons, although the unit price beside them is per bottle
 * and the amount is worked out from all 12.
 */
const inWords = ({ rules, quantity }: PackageSku): string =>
  rules.entry === 'aux' ? `${quantity.aux}${rules.auxUnit?.oUnit.cName}` : `${quantity.main}${rules.unit.cName}`;

/** Everything that is chosen, package by package. */
export function chosenPackageRows(
  { packages }: PackageSelection,
  remove: (choice: PackageChoice, sku: PackageSku) => void,
): TemplateResult {
  const row = (choice: PackageChoice, name: string, sku: PackageSku) => {
    const line = goodsLine({
      name,
      picture: false,
      specification: sku.record.cSpecDescription,
      unitPrice: masked(orWording(sku.record.fSalePrice)),
      unitName: sku.rules.unit.cName,
      amount: masked(lineTotal(sku)),
      quantity: html`<div class="goods-note">×${inWords(sku)}</div>`,
    });
    return swipeRow(html`<div class="package-chosen">${line}</div>`, {
      text: t('删除'),
      tapped: () => remove(choice, sku),
    });
  };
  return html`
    ${packages.map(
      (choice) => html`
        <header class="package-head">${promotionTag(choice.record.iPromotionType)}<b>${choice.record.cName}</b></header>
        ${choice.products.map(({ record, skus }) =>
          repeat(
            skus.filter(({ isChosen }) => isChosen),
            (sku) => sku,
            (sku) => row(choice, record.oProduct.cName, sku),
          ),
        )}`,
    )}`;
}
