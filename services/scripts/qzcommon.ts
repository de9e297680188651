import { testCorpAut as testRight } from '../../app/corpRights';
import { option } from '../../app/options';
import { controllerOf } from '../../app/pageLoader';
import { session } from '../../app/session';
import { combine } from '../../app/utils';
import { regs } from '../../records/patterns';
import { sortDefault } from '../../records/sortDefault';
import { getByteLength } from '../../records/textWidth';
import { addByMaxPrecise, checkPrecise, unitConvert, unitPreciseCalc } from '../../records/unit';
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

/** The dashboard says itself what it may not show: it only has to be drawn again. */
const drawDashboard = () => controllerOf('corpPages/indexManage.html')?.update?.();

/** Whether the manager holds a right, and what to tell him, or to do, when he doesn't. */
function testCorpAut(name: string) {
  const { isDashboard, ...test } = testRight(name, session.corpAutData);
  return isDashboard ? { ...test, handle: drawDashboard } : test;
}

/** The business helpers under the name by which tenant scripts know them. */
export const qzcommon = {
  addByMaxPrecise,
  checkPrecise,
  unitConvert,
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
