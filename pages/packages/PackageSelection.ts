import { FloatCalc, sum } from '../../records/decimal';
import type { SkuLineItem } from '../../records/product';
import type { PackageChoice, PackageSku } from './PackageChoice';

/** The packages that are to be ordered together, in the order in which they were chosen. */
export class PackageSelection {
  packages: PackageChoice[] = [];

  has(choice: PackageChoice): boolean {
    return this.packages.includes(choice);
  }

  /** Chooses a package with all that it shows. */
  add(choice: PackageChoice): void {
    choice.complete();
    this.packages.push(choice);
  }

  /** Chooses a single SKU. What its package only proposed doesn't come along. */
  addSku(choice: PackageChoice, sku: PackageSku): void {
    if (!this.has(choice)) {
      for (const proposed of choice.chosen) proposed.isChosen = false;
      this.packages.push(choice);
    }
    sku.isChosen = true;
  }

  removeSku(choice: PackageChoice, sku: PackageSku): void {
    choice.remove(sku);
    if (choice.chosen.length === 0) this.drop(choice);
  }

  /** The package that has been counted last is the last one. */
  setCount(choice: PackageChoice, count: number): void {
    choice.setCount(count);
    this.drop(choice);
    this.packages.push(choice);
  }

  clear(): void {
    for (const choice of this.packages) for (const sku of choice.chosen) choice.remove(sku);
    this.packages = [];
  }

  private drop(choice: PackageChoice): void {
    this.packages = this.packages.filter((one) => one !== choice);
  }

  /** How many SKUs are chosen. */
  get size(): number {
    return this.packages.flatMap(({ chosen }) => chosen).length;
  }

  total(): number {
    return sum(this.packages.map((choice) => choice.total()));
  }

  saved(): number {
    return sum(this.packages.map((choice) => choice.saved()));
  }

  lines(): SkuLineItem[] {
    return this.packages.flatMap((choice) => choice.lines());
  }

  /** What the last package costs outside: the server knows the amount of a request by it. */
  listAmount(): number {
    const last = this.packages.at(-1);
    return last ? FloatCalc.mult(last.record.iOriginalMoney, last.count) : 0;
  }
}
