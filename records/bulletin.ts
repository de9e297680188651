/** A message to a user about one of his documents. */
export interface Bulletin {
  bulletinId: number;
  /** The kind of document, such as "ORDER". */
  voucherType: string;
  created: string;
  readed: boolean;
  bulletinVo?: {
    title: string;
    /** The document's number. */
    voucherNo: string;
    /** What the document is called; may be empty. */
    voucherName?: string;
    /** A JSON text with the document's `amount` and a picture, `img`. */
    content?: string;
  };
}
