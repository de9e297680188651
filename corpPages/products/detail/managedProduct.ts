import type { Attachment } from '../../../records/attachment';
import type { Numeric } from '../../../records/decimal';
import type { ProductAuxUnit, Unit } from '../../../records/unit';

/** A product with all that its supplier knows of it. */
export interface ManagedProduct {
  cCode: string;
  cName: string;
  orgName?: string;
  cERPCode?: string;
  cBarCode?: string;
  oProductSub?: { titleMemo?: string; description?: string };
  oProductClass?: { cName: string };
  lsSecondaryClasses?: { name: string }[];
  oPSPTemplate?: { cName: string };
  oUnit?: Pick<Unit, 'cName'>;
  oProductAuxUnit?: Partial<ProductAuxUnit>;
  /** A text when it is hidden. */
  fSalePrice?: Numeric;
  iMinOrderQuantity?: Numeric;
  bRecommended?: boolean;
  iOrder?: number;
  lsProductParameters?: { cName: string; cParamValue: string }[];
  hasSpecs?: boolean;
  lsProductSkus?: { cSpecDescription?: string; fSalePrice?: Numeric; iMinOrderQuantity?: Numeric }[];
  lsAlbums?: { imgUrl: string }[];
  lsAttachments?: Attachment[];
}
