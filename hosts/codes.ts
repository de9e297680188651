/*
 * Lists the codes that a scan can be answered with, each with a label to choose it by, its text
 * and its format.
 */
import type { CodeFormat } from '../records/nativeShell';

interface Code {
  name: string;
  text: string;
  format: CodeFormat;
}

/**
 * Built on the page's own origin, so a link leads back to wherever the client is served.
 */
const link = (query: string) => `${location.origin}/?${query}`;

/** What lies around in a warehouse to be scanned. */
export const codes: Code[] = [
  { name: 'A bottle', text: '6900000001011', format: 'EAN_13' },
  { name: 'A candy of two kinds', text: '6901234567892', format: 'EAN_13' },
  { name: 'A delivery note', text: 'QD-20260001', format: 'QR_CODE' },
  { name: 'An invitation of a supplier', text: link('_redirect=join&alias=norvale&bizId=12'), format: 'QR_CODE' },
  { name: 'The scan centre', text: link('_redirect=wxScan&comKey=yuanhe'), format: 'QR_CODE' },
  { name: 'An advertisement', text: link('page=advertisement'), format: 'QR_CODE' },
];
