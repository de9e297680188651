import { ask } from '../../../../app/views';

export type ChosenRegion = {
  /** The ids of province, city and county. */
  value: (number | string)[];
  /** Their names, each followed by a blank. */
  name: string;
  /** The same one by one: some have blanks of their own. */
  names: string[];
  /** The county's. */
  code?: number | string;
  country?: string;
};

export const chooseRegion = (): Promise<ChosenRegion | undefined> => ask<ChosenRegion>('corpPages/selectAddress.html');
