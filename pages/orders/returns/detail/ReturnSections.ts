import type { SaleReturn, SaleReturnDetail } from '../../../../records/saleReturn';
import { DrawnRows, html, type TemplateResult } from '../../../../services/ui';
import type { OpenedReturn } from './openedReturn';
import { ReturnLogistics } from './ReturnLogistics';
import { returnAmounts, returnGoods, returnInformation, returnPapers } from './returnView';

/** What is said of a return. Some of it shows when it is asked for. */
export class ReturnSections {
  private isUnfolded = false;
  private readonly folded = new Set<string>();
  private readonly drawn: DrawnRows;
  private readonly logistics: ReturnLogistics;

  constructor(private readonly update: () => void) {
    this.drawn = new DrawnRows(update);
    this.logistics = new ReturnLogistics(update);
  }

  /** Asks where the goods are. */
  follow(saleReturn: SaleReturn): void {
    void this.logistics.load(saleReturn);
  }

  private readonly toggle = () => {
    this.isUnfolded = !this.isUnfolded;
    this.update();
  };

  private readonly fold = (key: string) => {
    if (!this.folded.delete(key)) this.folded.add(key);
    this.update();
  };

  /** `beside` stands beside a line's quantity, for managers, in place of its warehouse and fields. */
  view(opened: OpenedReturn, beside?: (line: SaleReturnDetail) => TemplateResult): TemplateResult {
    const { isUnfolded, folded, drawn, logistics, toggle, fold } = this;
    return html`
      ${returnInformation(opened, { isUnfolded, toggle, logistics })} ${returnGoods(opened, { folded, fold, drawn, beside })}
      ${returnPapers(opened.saleReturn)} ${returnAmounts(opened)}`;
  }
}
