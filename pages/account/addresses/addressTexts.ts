import type { ShipToAddress } from '../../../records/shipToAddress';
import type { Address } from '../../checkout/subScreens';

type Region = Pick<ShipToAddress, 'country' | 'province' | 'city' | 'area'>;

const regionOf = ({ country, province, city, area }: Region): string[] =>
  [country, province, city, area].map((name) => name ?? '');

/** An address as its owner reads it. */
export const shownAddress = (address: ShipToAddress): string =>
  [...regionOf(address), address.address, address.zipCode].filter(Boolean).join(' ');

/** Some addresses have no street. */
const withStreet = (region: string, { address = '' }: ShipToAddress): string => region + address;

/** Its country, province, city and county. */
export const regionText = (address: Region): string => regionOf(address).filter(Boolean).join(' ');

const receiverOf = ({ id, receiver, mobile, zipCode, countryCode }: ShipToAddress): Address => ({
  iReceiveId: id,
  cReceiver: receiver,
  cReceiveMobile: mobile,
  cReceiveZipCode: zipCode ?? '',
  receiveCountryCode: countryCode || '86',
});

/** What an order gets of an address that was tapped. */
export const tappedAddress = (address: ShipToAddress): Address => ({
  ...receiverOf(address),
  cReceiveAddress: withStreet(regionOf(address).join(' '), address),
});

/** What it gets of the marked one when the user just goes back. */
export const markedAddress = (address: ShipToAddress): Address => ({
  ...receiverOf(address),
  cReceiveAddress: withStreet(regionOf(address).join('  '), address),
});

/** Whether an order has an address as it is now, whatever blanks stand in it. */
export function isUpToDate(inOrder: Address, address: ShipToAddress): boolean {
  const written = ({ cReceiver, cReceiveMobile, cReceiveAddress, cReceiveZipCode, receiveCountryCode }: Address) =>
    [cReceiver, cReceiveMobile, cReceiveAddress, cReceiveZipCode, receiveCountryCode || '86'].join().replace(/\s/g, '');
  return written(inOrder) === written(markedAddress(address));
}

/** What it gets of a new one. The country stands before it unless the client speaks several languages. */
export function newAddress(address: ShipToAddress, isMultilingual: boolean): Address {
  const { country, province, city, area, address: street } = address;
  const place = [province, city, area, street].filter(Boolean).join(' ');
  return { ...receiverOf(address), cReceiveAddress: isMultilingual ? place : `${country || '中国'} ${place}` };
}
