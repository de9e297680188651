import type { Numeric } from './decimal';
import type { Unit } from './unit';

/** What the next save does with an entry of a note that was saved before: it is new, changed, or goes. */
export type ActionStatus = 'C' | 'U' | 'D';

/** How much of a delivery's line has arrived, and in which warehouse it lies now. */
export interface ReceivingNoteLine {
  /** Absent while nothing of the line was received. */
  id?: number;
  deliveryDetailId: number;
  productName: string;
  productCode?: string;
  productImgUrl?: string;
  /** "颜色:红;尺码:L". */
  specDescription?: string;
  productUnitName?: string;
  productAuxUnitName?: string;
  /** How many main units make an auxiliary one. */
  conversionRate?: number | null;
  sendQuantity: Numeric;
  /** What is still to be received of it. */
  maxReceiveQuantity: Numeric;
  receiveQuantity?: Numeric | null;
  receiveAuxQuantity?: Numeric | null;
  stockId?: number | null;
  stockName?: string;
  stockOrgId?: number | null;
  actionStatus?: ActionStatus;
  /** The units come in either of these shapes. Only the first says in which of them the product is ordered. */
  sku?: {
    product?: { unit?: Unit; isAuxUnitOrder?: string };
    productAuxUnit?: { unit?: Unit } | null;
  };
  oSku?: {
    oProduct?: { oUnit?: Unit };
    oProductAuxUnit?: { oUnit?: Unit } | null;
  };
}

/** A picture of the goods as they arrived. */
export interface ReceivingNotePhoto {
  id?: number;
  folder?: string;
  originalName?: string;
  /** With its leading point. */
  extName?: string;
  fileName?: string;
  fileSize?: number;
  url?: string;
  createDate?: string;
  actionStatus?: ActionStatus;
  receivingNoteId?: number;
}

/** Says what of a delivery has arrived. */
export interface ReceivingNote {
  id?: number;
  /** Absent until the note is saved. */
  receiveNoteNo?: string;
  /** "NOTCONFIRM" until it is audited. */
  statusCode?: string;
  statusName?: string;
  createDate?: string;
  bizName?: string;
  /** Under which the customer keeps a stock of his own, if he does. */
  agentBizId?: number | null;
  /** Who has signed inside WeChat. */
  wid?: string;
  openId?: string;
  isShowAgentReceiveConfirmBtn?: boolean;
  isShowCorpReceiveConfirmBtn?: boolean;
  attachments: ReceivingNotePhoto[];
  receivingNoteDetails: ReceivingNoteLine[];
}
