import { option } from '../../../../app/options';
import { type Rights, type Side, session, sideInUse } from '../../../../app/session';
import type { OrderDefinitions } from '../../../../records/defines';
import type { SaleReturn } from '../../../../records/saleReturn';
import type { Shown, Unmasked } from '../../../../records/shown';
import type { DefineConditions } from '../../detail/definedTexts';
import { openReturn } from '../form/lines';
import { sideOf } from './returnButtons';

const rightsIn = (rights: Rights | number | null): Rights => (typeof rights === 'object' && rights ? rights : {});

/** A return as it was opened, and who reads it. */
export class OpenedReturn {
  /** As the user may see it. */
  readonly saleReturn: Shown<SaleReturn>;
  /** With its true prices. */
  readonly realReturn: Unmasked<SaleReturn>;
  /** The user's own, which decides on what he reads. */
  readonly ownSide = sideInUse();
  /** The one from which he deals with the return: it decides on what he can do. */
  readonly side: Side;
  readonly rights: Rights;

  constructor(
    saleReturn: Shown<SaleReturn>,
    realReturn: Unmasked<SaleReturn>,
    readonly definitions: OrderDefinitions,
    fromCorp?: string,
  ) {
    this.saleReturn = openReturn(saleReturn);
    this.realReturn = openReturn(realReturn);
    this.side = sideOf(this.ownSide, fromCorp);
    this.rights = rightsIn(this.side === 'customer' ? session.autData : session.corpAutData);
  }

  get hasSource(): boolean {
    return this.saleReturn.cSaleReturnSourceType !== 'NONE';
  }

  get defineConditions(): DefineConditions {
    return {
      side: this.ownSide,
      hasStocks: !!option('OPENSTOCK'),
      showsOrganisations: option('SHOWAGENTORG') !== 'NONE',
    };
  }
}
