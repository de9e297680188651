import { between } from '../../../../app/conditions';
import { fetchRows } from '../../../../app/query';
import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { qzFormatDate } from '../../../../records/date';
import type { SaleReturn, SaleReturnDetail, SaleReturnRow } from '../../../../records/saleReturn';
import { changeTaken, tellSaved, wantsAnother } from '../../../../services/documents/DocumentSaving';
import { OneTimePost } from '../../../../services/documents/OneTimePost';
import { filesWithIdsOf, withIdOf, withIdsOf } from '../../../../services/documents/storedIds';
import { busy, showError, texts } from '../../../../services/ui';

const t = texts('pages', 'returnSubmission');

const DAY = 24 * 60 * 60 * 1000;

/** What comes back, delivery by delivery. */
const goodsOf = ({ oSaleReturnDetails }: SaleReturn): string =>
  oSaleReturnDetails
    .map(
      ({ iDeliveryDetailId, iSKUId, fReturnQuantity }) => `${iDeliveryDetailId ?? iSKUId}:${Number(fReturnQuantity)}`,
    )
    .sort()
    .join();

/** Where the server doesn't keep the keys of lines, a return is known by its goods only: it may be another one. */
const hasKeys = ({ oSaleReturnDetails }: SaleReturn): boolean => oSaleReturnDetails.some(({ idkey }) => idkey);

function isMadeOf(sent: SaleReturn, found: SaleReturn): boolean {
  if (!hasKeys(found)) return goodsOf(found) === goodsOf(sent);
  const keys = new Set(sent.oSaleReturnDetails.map(({ idkey }) => idkey));
  return found.oSaleReturnDetails.some(({ idkey }) => keys.has(idkey));
}

/** Goods of a delivery's line are returned in one line, whatever its key. */
const sourceOf = ({ iDeliveryDetailId, idkey }: SaleReturnDetail) => iDeliveryDetailId ?? idkey;

/** The return as it is written now, as a change of the one that the server has. */
const inPlaceOf = (taken: SaleReturn, written: SaleReturn): SaleReturn => ({
  ...withIdOf(taken, written),
  cSaleReturnNo: taken.cSaleReturnNo,
  oAttachments: filesWithIdsOf(taken, written),
  oSaleReturnDetails: withIdsOf(
    taken.oSaleReturnDetails,
    written.oSaleReturnDetails,
    (one, other) => sourceOf(one) === sourceOf(other),
  ),
});

/** The way of a return to the server. A new one is never saved twice. */
export class ReturnSubmission {
  private readonly post = new OneTimePost();
  /** A new one as it was sent, in JSON. */
  private sent = '';
  /** What the server has made of it, though the answer got lost. */
  private taken?: SaleReturn;

  /** Answers whether the user is done with it: he has been told how it went. */
  async send(saleReturn: SaleReturn): Promise<boolean> {
    const taken = this.post.mayBeDone ? await busy(this.findTaken(), t('正在确认退货单是否已保存')) : null;
    if (taken === undefined) return false;
    const text = JSON.stringify(saleReturn);
    const url = router.HTTP_SALERETURN_MODIFY;
    if (taken) {
      const { cSaleReturnNo = '', dCreatedDate: createDate = '' } = taken;
      if (hasKeys(taken)) {
        if (text === this.sent) return tellSaved();
        this.sent = '';
        const reading = { url: router.HTTP_SALERETURN_GETSALERETURNBYSALERETURNNO, params: { cSaleReturnNo } };
        return changeTaken(cSaleReturnNo, reading, url, (stored: SaleReturn) => ({
          saleReturn: inPlaceOf(stored, saleReturn),
        }));
      }
      if (!(await wantsAnother({ number: cSaleReturnNo, createDate }, text !== this.sent))) return true;
    }
    this.sent = text;
    const params = { saleReturn };
    const reply = saleReturn.cSaleReturnNo
      ? await rest.postData({ url, params, showPreloader: true, error: showError })
      : await this.post.send(router.HTTP_SALERETURN_SAVE, params);
    return !!reply && tellSaved();
  }

  /**
   * Looks for a new return among the latest ones. Answers with null when it isn't there, and with nothing when the server
   * doesn't answer: the user has been told.
   */
  private async findTaken(): Promise<SaleReturn | null | undefined> {
    if (this.taken) return this.taken;
    const sent: SaleReturn = JSON.parse(this.sent);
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
      if (!reply.data?.oSaleReturnDetails || !isMadeOf(sent, reply.data)) continue;
      if (hasKeys(reply.data)) this.taken = reply.data;
      return reply.data;
    }
    return null;
  }
}
