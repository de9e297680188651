import { testCorpAut as testRight } from '../../app/corpRights';
import { option } from '../../app/options';
import { session } from '../../app/session';
import { combine } from '../../app/utils';
import { regs } from '../../records/patterns';
import { sortDefault } from '../../records/sortDefault';
import { getByteLength } from '../../records/textWidth';
import {
  addByMaxPrecise,
  checkPrecise,
  checkUnitPrecise,
  unitConvert,
  unitPrecise,
  unitPreciseCalc,
} from '../../records/unit';
import { getQRImage } from '../documents/documentCode';
import { showProductTips } from '../goods/productTips';
import * as screenHelpers from './screenHelpers';
import { createScriptThunks } from './thunks';
import * as values from './values';

/** List decorators bound to the tenant and the login. */
const thunks = createScriptThunks(() => ({
  openAuxUnit: option('OPENAUXUNIT') === true,
  priceText: String(option('PRODUCTPRICESHOW') ?? ''),
  currency: session.context?.currency,
}));

/** Whether the manager holds a right, and what to tell him when he doesn't. */
const testCorpAut = (name: string) => testRight(name, session.corpAutData);

/** The business helpers under the name by which tenant scripts know them. */
export const qzcommon = {
  addByMaxPrecise,
  checkPrecise,
  checkUnitPrecise,
  unitConvert,
  unitPrecise,
  unitPreciseCalc,
  ...values,
  ...screenHelpers,
  sortDefault,
  combine,
  getByteLength,
  showProductTips,
  getQRImage,
  regs,
  thunks,
  testCorpAut,
};
