import type { Attachment } from './attachment';

/** A picture of a product's album: the record of its upload. */
export interface AlbumPicture extends Attachment {
  imgUrl: string;
  cImgName?: string;
}

/** A product as a manager writes it. */
export interface NewProduct {
  /** 1 puts it on sale. */
  iStatus: 0 | 1;
  id?: number;
  orgId?: number;
  cCode?: string;
  cName?: string;
  cBarCode?: string;
  cERPCode?: string;
  oProductSub?: { titleMemo?: string; description?: string };
  oProductClass?: { id: number; iStatus: number };
  lsSecondaryClasses?: { id: number; name: string }[];
  iPSPTemplateId?: number;
  oUnit?: { id: number };
  oProductAuxUnit?: { iUnitId?: number; iConversionRate?: number };
  fSalePrice?: number;
  iMinOrderQuantity?: number;
  iOrder?: number;
  bRecommended: boolean;
  lsProductParameters: { id: number; cParamValue: string }[];
  lsAlbums?: AlbumPicture[];
  lsAttachments?: Attachment[];
  lsProductSkus: [];
}

/** What a product of a kind is described by, in groups. */
export interface SpecTemplate {
  id: number;
  cName: string;
  lsParamGroups?: { cName: string; lsParams?: { id: number; cName: string }[] }[];
}
