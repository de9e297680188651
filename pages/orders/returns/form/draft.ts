import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import type { SaleReturn, SaleReturnDetail } from '../../../../records/saleReturn';
import { showError } from '../../../../services/ui';
import { takeRecomputed, toRecompute } from './amounts';
import { keepLineValues } from './defines';
import { openReturn } from './lines';

const goodsOf = ({ oSaleReturnDetails }: SaleReturn): string =>
  oSaleReturnDetails
    .map((line) => [line.idkey, Number(line.fReturnQuantity), Number(line.fTransactionPrice)].join(':'))
    .join();

/**
 * The return being written: one record, which the parts of the screen change.
 * It holds true prices also for users from whom they are hidden: those are masked where they are drawn.
 */
export class ReturnDraft {
  private workedOut?: string;

  constructor(
    /** Replaced as a whole by each change: hold on to a line's `idkey`, not to the line. */
    public saleReturn: SaleReturn,
    /** The lines that the server knows of it. */
    readonly saved: SaleReturnDetail[],
    /** Draws the screen. */
    private readonly update: () => void,
  ) {}

  /** Whether the server has worked out the rebates of the goods as they stand. */
  get isWorkedOut(): boolean {
    return this.workedOut === goodsOf(this.saleReturn);
  }

  setWorkedOut(): void {
    this.workedOut = goodsOf(this.saleReturn);
  }

  /** Takes over what the server has worked out. */
  take(computed: SaleReturn): void {
    this.edit(() => computed);
    this.setWorkedOut();
  }

  edit(change: (saleReturn: SaleReturn) => SaleReturn): void {
    this.saleReturn = change(this.saleReturn);
    this.update();
  }
}

/**
 * Has the server work out a return with other lines; what it leaves out stays. Answers nothing when that failed: the user
 * has been told.
 */
export async function recompute(saleReturn: SaleReturn): Promise<SaleReturn | undefined> {
  const reply = await rest.postData<SaleReturn | null>({
    url: router.HTTP_SALERETURN_LOADDETAILS,
    params: { saleReturn: toRecompute(saleReturn) },
    showPreloader: true,
    error: showError,
  });
  if (!reply?.data) return undefined;
  const computed = takeRecomputed(openReturn({ ...saleReturn, ...reply.data }), saleReturn);
  return { ...computed, oSaleReturnDetails: keepLineValues(computed.oSaleReturnDetails, saleReturn) };
}
