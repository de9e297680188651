import { ask } from '../../../../app/views';
import type { Option, OptionType, oneChoice, severalChoices } from './kinds';

export type { Option, OptionType };

interface Wanted {
  /** The id of the present choice; several joined by commas. */
  current?: number | string;
  /** How that is called, by id: what the list lacks of it is offered, too. */
  names?: Record<string, string | undefined>;
  /** What the request for the list also tells. */
  params?: Record<string, unknown>;
  /** Offers "无", which has no id. */
  isOptional?: boolean;
}

const open = <Result extends object>(type: OptionType, { current, ...wanted }: Wanted, mulit: boolean) =>
  ask<Result>(`corpPages/newAgentOptions.html?type=${type}`, { selectValue: { id: current }, ...wanted, mulit });

/** One entry of the supplier's master data. */
export const chooseOption = (type: OptionType, wanted: Wanted = {}) =>
  open<ReturnType<typeof oneChoice>>(type, wanted, false);

/** Any number of them. */
export const chooseOptions = (type: OptionType, wanted: Wanted = {}) =>
  open<ReturnType<typeof severalChoices>>(type, wanted, true);
