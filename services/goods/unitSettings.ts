import { option } from '../../app/options';
import type { UnitSettings } from '../../records/quantityPair';

/** How this tenant sells in auxiliary units. */
export const unitSettings = (): UnitSettings => ({
  openAuxUnit: option('OPENAUXUNIT') === true,
  skuRates: option('AUXUNITCONVERSIONRATE') === 'productsku',
});
