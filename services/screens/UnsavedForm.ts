import { ownerInUse, rememberLogin } from '../../app/session';

let writings = 0;

/** A document has been saved or given up, or another one is begun: what was typed on its screens is no part of that. */
export const endWriting = (): void => {
  writings += 1;
};

/** Tells what is typed on the screens of a document from what was typed there before. */
export const writingInUse = (): number => writings;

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
