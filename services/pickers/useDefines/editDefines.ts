import { ask } from '../../../app/views';
import type { archive } from '../../../records/defines';
import type { BusinessDocument, DefineValues, DocumentType } from './fields';

interface Wanted {
  /** The document or kind of line to which the fields belong. */
  archiveType: (typeof archive)[keyof typeof archive];
  orderType?: string;
  bizId?: number;
  /** The document; a line's values name their line in it. */
  order: object;
  useDefines: DefineValues;
  type?: DocumentType;
  /** The line's SKU, whose warehouses are offered. */
  iSKUId?: number;
}

type Edited =
  | { useDefine: DefineValues; isChangeNum: boolean; isOutUrl?: undefined }
  /** An outside page has worked on the whole document. */
  | { isOutUrl: true; order: BusinessDocument };

/** Lets the user fill in the fields that the tenant has defined. */
export function editDefines({ archiveType, orderType = '', bizId, ...query }: Wanted): Promise<Edited | undefined> {
  const business = bizId === undefined ? '' : `&bizId=${bizId}`;
  return ask<Edited>(`pages/useDefines.html?orderType=${orderType}&archiveType=${archiveType}${business}`, query);
}

type Shown = Pick<Wanted, 'archiveType' | 'orderType' | 'bizId'> & { useDefines: object };

/** Shows what has been filled in. */
export function showDefines({ archiveType, orderType = '', bizId, useDefines }: Shown): void {
  const place = `orderType=${orderType}&archiveType=${archiveType}&bizId=${bizId ?? ''}`;
  void ask(`pages/useDefines.html?${place}&readOnly=true`, { useDefines });
}
