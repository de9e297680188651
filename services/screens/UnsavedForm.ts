import type { Page } from '../../app/Screen';
import { ownerInUse, rememberLogin, tradeInUse } from '../../app/session';

/** How many documents have been written on the page of an address. */
const written = new Map<string | undefined, number>();

/** The document there is saved or given up, or another one begun: what was typed on its screens is no part of that. */
export const endWriting = (url?: string): void => {
  written.set(url, (written.get(url) ?? 0) + 1);
};

/**
 * Tells the document on the page below, of which a screen writes a part, from any other one. What is picked for it belongs to
 * what it `held` then: once it holds something else, it is another one, too.
 */
export const documentBelow = ({ fromPage }: Page, ...held: unknown[]): string =>
  [tradeInUse(), fromPage?.url, written.get(fromPage?.url), JSON.stringify(held)].join();

/** What a user has typed into a form when his login ends: after the next one he finds it there. */
export class UnsavedForm<Form> {
  private owner = '';
  private isSameLogin = () => true;
  private form?: Form;
  /** It is also there for who leaves the form himself and comes back. */
  protected isKept = false;

  protected get isWanted(): boolean {
    return this.isKept || !this.isSameLogin();
  }

  /** The form of this record opens: answers with what is left in it. */
  open(record?: unknown): Form | undefined {
    const owner = [ownerInUse(), record].join();
    if (owner !== this.owner || !this.isWanted) this.form = undefined;
    this.owner = owner;
    this.isSameLogin = rememberLogin();
    this.isKept = false;
    return this.form;
  }

  typed(form: Form): void {
    if (this.isSameLogin()) this.form = form;
  }

  /** Who leaves it himself wants none of it. */
  close(): void {
    if (!this.isWanted) this.form = undefined;
  }
}
