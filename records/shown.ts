declare const masked: unique symbol;

/** A record as its user may see it: a price that is hidden from him reads "***". It is drawn, never sent. */
export type Shown<T> = T extends object
  ? { [Field in keyof T]: Shown<T[Field]> } & T & { readonly [masked]?: true }
  : T;

// biome-ignore lint/suspicious/noExplicitAny: with unknown, no interface would fit
type AnyRecord = { readonly [name: string]: any };

/** A record with its true prices. */
export type Unmasked<T = AnyRecord> = T & { readonly [masked]?: never };

/** The names under which documents go to the server. What else a request holds isn't checked. */
type SentDocument = 'order' | 'neworder' | 'delivery' | 'saleReturn' | 'receivingNote' | 'refund';

/** What a request carries. */
export type RequestBody = Unmasked & { readonly [Name in SentDocument]?: Unmasked };
