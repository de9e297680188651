import { ask } from '../../../../app/views';

export type ChosenRegion = {
  /** The ids of province, city and county. Some cities have no counties. */
  value: (number | string)[];
  /** Their names, each followed by a blank. */
  name: string;
  /** The same one by one, empty for a county that there is none: some have blanks of their own. */
  names: string[];
  /** The smallest one's. */
  code?: number | string;
  country?: string;
};

export const chooseRegion = (): Promise<ChosenRegion | undefined> => ask<ChosenRegion>('corpPages/selectAddress.html');
