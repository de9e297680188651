import { rest } from '../../app/rest';
import type { RequestBody } from '../../records/shown';
import { showError } from '../ui';

/** A request that would do its work a second time if it were sent again. */
export class OneTimePost {
  constructor(
    /** The server is to be asked before anything is sent: an answer may have got lost, or come too late. */
    public mayBeDone = false,
  ) {}

  /** Answers nothing when the server hasn't said that it is done: the user has been told why. */
  async send(url: string, params: RequestBody) {
    this.mayBeDone = true;
    const { outcome, reply, refusal } = await rest.write({ url, params, showPreloader: true });
    if (refusal) {
      if (outcome === 'refused') this.mayBeDone = false;
      showError(refusal);
    }
    return reply;
  }
}
