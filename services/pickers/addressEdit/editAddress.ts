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

/** Lets the user correct the receiver. */
export const editAddress = async (address: Partial<Receiver>): Promise<Receiver | undefined> =>
  (await ask<{ address: Receiver }>('pages/addressEdit.html', { address }))?.address;
