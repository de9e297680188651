import type { Attachment } from '../../../records/attachment';
import type { Numeric } from '../../../records/decimal';
import type { Unit } from '../../../records/unit';

/** A product with all that its supplier knows of it. What he doesn't know is missing or null. */
export interface ManagedProduct {
  cCode: string;
  cName: string;
  orgName?: string | null;
  cERPCode?: string | null;
  cBarCode?: string | null;
  oProductSub?: { titleMemo?: string | null; description?: string | null } | null;
  oProductClass?: { cName: string } | null;
  lsSecondaryClasses?: { name: string }[] | null;
  oPSPTemplate?: { cName: string } | null;
  oUnit?: Pick<Unit, 'cName'> | null;
  oProductAuxUnit?: { oUnit?: Pick<Unit, 'cName'> | null; iConversionRate?: Numeric | null } | null;
  /** A text when it is hidden. */
  fSalePrice?: Numeric | null;
  iMinOrderQuantity?: Numeric | null;
  bRecommended?: boolean | null;
  iOrder?: number | null;
  lsProductParameters?: { cName: string; cParamValue?: string | null }[] | null;
  hasSpecs?: boolean;
  lsProductSkus?:
    | { cSpecDescription?: string | null; fSalePrice?: Numeric | null; iMinOrderQuantity?: Numeric | null }[]
    | null;
  lsAlbums?: { imgUrl: string }[] | null;
  lsAttachments?: Attachment[] | null;
}
