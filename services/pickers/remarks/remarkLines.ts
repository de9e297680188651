import { cutText } from '../../ui/cutText';

export const REMARK_LENGTH = 255;

export interface RemarkLine {
  cProductName?: string;
  url?: string;
  cSpecDescription?: string;
  iSKUId?: number;
  idKey?: string;
  /** Only a delivery's lines have one. */
  iGroupId?: number;
  cMemo?: string;
}

/** A line as orders and deliveries have it. */
export interface DocumentLine extends Omit<RemarkLine, 'url' | 'cMemo'> {
  cProductImgUrl?: string;
  cMemo?: string | null;
  /** The remark of a delivery's line. */
  cRemark?: string;
}

export const toRemarkLines = (
  lines: DocumentLine[] | null | undefined,
  field: 'cMemo' | 'cRemark' = 'cMemo',
): RemarkLine[] =>
  (lines ?? []).map((line) => ({
    cProductName: line.cProductName,
    url: line.cProductImgUrl,
    cSpecDescription: line.cSpecDescription,
    iSKUId: line.iSKUId,
    idKey: line.idKey,
    iGroupId: field === 'cRemark' ? line.iGroupId : undefined,
    cMemo: line[field] || undefined,
  }));

/** What the opener gets back for one line. */
export interface Remark {
  val: string;
  skuid: string;
  igroupId?: string;
  idKey?: string;
}

const keyText = (key: unknown) => (key === undefined || key === null || key === '' ? undefined : String(key));

export const toRemark = ({ cMemo = '', iSKUId, iGroupId, idKey }: RemarkLine): Remark => ({
  val: cMemo,
  skuid: String(iSKUId ?? ''),
  igroupId: keyText(iGroupId),
  idKey: keyText(idKey),
});

export const isTooLong = ({ cMemo = '' }: RemarkLine): boolean => cutText(cMemo, REMARK_LENGTH) !== cMemo;
