import { testCorpAut as testRight } from '../../app/corpRights';
import { option } from '../../app/options';
import { session } from '../../app/session';
import { regs } from '../../records/patterns';
import {
  addByMaxPrecise,
  checkPrecise,
  checkUnitPrecise,
  unitConvert,
  unitPrecise,
  unitPreciseCalc,
} from '../../records/unit';
import * as lists from './lists';
import * as screenHelpers from './screenHelpers';
import { createScriptThunks } from './scriptThunks';

/** List decorators bound to the tenant and the login. */
export const thunks = createScriptThunks(() => ({
  openAuxUnit: option('OPENAUXUNIT') === true,
  priceText: String(option('PRODUCTPRICESHOW') ?? ''),
  currency: session.context?.currency,
}));

/** Whether the manager holds a right, and what to tell him when he doesn't. */
export const testCorpAut = (name: string) => testRight(name, session.corpAutData);

/** The business helpers under the name by which tenant scripts know them. */
export const qzcommon = {
  addByMaxPrecise,
  checkPrecise,
  checkUnitPrecise,
  unitConvert,
  unitPrecise,
  unitPreciseCalc,
  ...lists,
  ...screenHelpers,
  regs,
  thunks,
  testCorpAut,
};
