import { type DocumentKind, documentPage } from '../documents/documentPages';

const kinds = new Map<string, DocumentKind>([
  ['ORDER', 'order'],
  ['PAYMENT', 'payment'],
  // Refunds are vouchers, too.
  ['REFUND', 'payment'],
  ['NOTICE', 'notice'],
  ['REBATE', 'rebate'],
  ['SALERETURN', 'saleReturn'],
]);

/** The screen of the document that a message is about; none for a type that we don't know. */
export function messagePage(type: string, number: string | number): string | undefined {
  const kind = kinds.get(type);
  return kind && documentPage(kind, number);
}
