import { option, unitOption } from '../../../app/options';
import type { Page } from '../../../app/Screen';
import { ownRights, sideInUse } from '../../../app/session';
import type { OrderDefinitions } from '../../../records/defines';
import type { Order } from '../../../records/order';
import type { OrderSku } from '../../../records/product';
import type { Shown, Unmasked } from '../../../records/shown';
import { tidy } from '../../../records/tidy';
import type { DefineConditions } from './definedTexts';

/** The lines of a document. A SKU that has been deleted since is an empty record. */
export const openLines = <Line extends { oSKU: OrderSku }>(lines: Line[] = []): Line[] =>
  lines.map((line) => ({ ...line, oSKU: { ...line.oSKU, oProduct: line.oSKU?.oProduct ?? {} } }));

/** An order as it was read last, and the user who reads it. */
export class OpenedOrder {
  readonly side = sideInUse();
  readonly rights = ownRights();

  /** As the user may see it. */
  readonly order: Shown<Order>;

  constructor(
    order: Shown<Order>,
    /** With its true prices, as the server has sent it. */
    readonly realOrder: Unmasked<Order>,
    readonly definitions: OrderDefinitions,
  ) {
    const shown = tidy(order);
    this.order = { ...shown, oOrderDetails: openLines(shown.oOrderDetails) };
  }

  /** Nothing can be ordered or said any more. */
  get isCustomerDisabled(): boolean {
    return !!this.order.oAgent && !this.order.oAgent.isEnableAgent;
  }

  /** Customers see "***" for what the goods cost. */
  get isMasked(): boolean {
    return !!option('DISPLAYPRICE') && this.side === 'customer';
  }

  /** Delivering and collecting take one tap. */
  get isSimple(): boolean {
    return unitOption(this.order.bizId, 'MOBILEORDERSIMPLEOPERATION') === true;
  }

  get defineConditions(): DefineConditions {
    return {
      side: this.side,
      hasStocks: !!option('OPENSTOCK'),
      showsOrganisations: option('SHOWAGENTORG') !== 'NONE',
    };
  }
}

/** What the parts of the screen know of it. */
export interface OrderScreen {
  page: Page;
  opened: OpenedOrder;
  /** Delivering and collecting take one tap, as long as this screen lives. */
  isSimple: boolean;
  /** A word to the other side that is still being written. */
  readonly remark: string;
  /** Sends one. Answers whether the order has it; if not, it stays in its field, and the user has been told. */
  sayRemark(remark: string): Promise<boolean>;
  update(): void;
  /** Reads the order anew. Answers whether it has been read. */
  reload(): Promise<boolean>;
  /** Reads the order anew, and what became of it: somebody else may have worked on it. */
  reopen(): Promise<void>;
}
