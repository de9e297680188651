import { pictureSize } from '../productView';

/** Pictures from elsewhere come in one size only. */
export const sizedPicture = (address: string, size: 'PM' | 'PL'): string =>
  address.indexOf('!') > 0 ? pictureSize(address, size) : address;
