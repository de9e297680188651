import { ownAgentId, rememberLogin, session } from '../../app/session';

/** What a user has typed into a form when his login ends: after the next one he finds it there. */
export class UnsavedForm<Form> {
  private owner = '';
  private isSameLogin = () => true;
  private form?: Form;

  /** The form of this record opens: answers with what the last login has left in it. */
  open(record?: unknown): Form | undefined {
    const owner = [session.userId, ownAgentId(), record].join();
    if (owner !== this.owner || this.isSameLogin()) this.form = undefined;
    this.owner = owner;
    this.isSameLogin = rememberLogin();
    return this.form;
  }

  typed(form: Form): void {
    if (this.isSameLogin()) this.form = form;
  }

  /** Who leaves it himself wants none of it. */
  close(): void {
    if (this.isSameLogin()) this.form = undefined;
  }
}
