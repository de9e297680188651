import { between } from '../../../../app/conditions';
import { fetchRows } from '../../../../app/query';
import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { qzFormatDate } from '../../../../records/date';
import type { SaleReturn, SaleReturnRow } from '../../../../records/saleReturn';
import { changeTaken, tellSaved } from '../../../../services/documents/DocumentSaving';
import { OneTimePost } from '../../../../services/documents/OneTimePost';
import { busy, showError, texts } from '../../../../services/ui';

const t = texts('pages', 'returnSubmission');

const DAY = 24 * 60 * 60 * 1000;

/** The way of a return to the server. A new one is never saved twice. */
export class ReturnSubmission {
  private readonly post = new OneTimePost();
  /** A new one as it was sent, in JSON. */
  private sent = '';
  /** Its number, though the answer got lost. */
  private taken?: string;

  /** Answers whether the user is done with it: he has been told how it went. */
  async send(saleReturn: SaleReturn): Promise<boolean> {
    const taken = this.post.mayBeDone ? await busy(this.findTaken(), t('正在确认退货单是否已保存')) : null;
    if (taken === undefined) return false;
    const text = JSON.stringify(saleReturn);
    if (taken && text === this.sent) return tellSaved();
    this.sent = taken ? '' : text;
    const url = router.HTTP_SALERETURN_MODIFY;
    if (taken) return changeTaken(taken, url, { saleReturn: { ...saleReturn, cSaleReturnNo: taken } });
    const params = { saleReturn };
    const reply = saleReturn.cSaleReturnNo
      ? await rest.postData({ url, params, showPreloader: true, error: showError })
      : await this.post.send(router.HTTP_SALERETURN_SAVE, params);
    return !!reply && tellSaved();
  }

  /**
   * Looks for a new return among the latest ones: its lines keep their keys. Answers with its number, with null when it
   * isn't there, and with nothing when the server doesn't answer: the user has been told.
   */
  private async findTaken(): Promise<string | null | undefined> {
    if (this.taken) return this.taken;
    const { oSaleReturnDetails }: SaleReturn = JSON.parse(this.sent);
    const keys = new Set(oSaleReturnDetails.map(({ idkey }) => idkey));
    // The phone's clock and the server's may differ.
    const since = qzFormatDate(new Date(Date.now() - DAY), 'yyyy-MM-dd HH:mm:ss');
    const latest = await fetchRows<SaleReturnRow>({
      url: router.HTTP_SALERETURN_LISTSCHEMA,
      within: 'querySchema',
      conditions: [between('createdDate', since, undefined)],
    });
    if (!latest) return undefined;
    for (const { cSaleReturnNo } of latest) {
      const reply = await rest.getJSON<SaleReturn>({
        url: router.HTTP_SALERETURN_GETSALERETURNBYSALERETURNNO,
        params: { cSaleReturnNo },
        isAwaited: true,
        error: showError,
      });
      if (!reply) return undefined;
      if (!reply.data.oSaleReturnDetails.some(({ idkey }) => keys.has(idkey))) continue;
      this.taken = cSaleReturnNo;
      return cSaleReturnNo!;
    }
    return null;
  }
}
