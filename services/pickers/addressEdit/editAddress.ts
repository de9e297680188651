import { ask } from '../../../app/views';

/** Who receives a document's goods, and where. */
export interface Receiver {
  cReceiver: string;
  /** With its "+". */
  countryCode: string;
  cReceiveMobile: string;
  cReceiveAddress: string;
  cReceiveZipCode: string;
  cRegion: string;
}

/** Lets the user correct the receiver. `countryCode` is the id of the country whose dial code is to stand there. */
export async function editAddress(
  address: Partial<Receiver>,
  countryCode?: number | string,
): Promise<Receiver | undefined> {
  return (await ask<{ address: Receiver }>('pages/addressEdit.html', { address, countryCode }))?.address;
}
