import { rest } from '../../app/rest';
import { showError } from '../ui';

/** Deletes files that were saved with a document. */
export class FileDeletion {
  /** Those of which no answer came: when the server refuses the next try, they are gone already. */
  private readonly unanswered = new Set<number>();

  /** Answers whether the file is gone; if not, the user has been told why. */
  async send(id: number, url: string, params: object): Promise<boolean> {
    const { outcome, refusal, isLost } = await rest.write({ url, params, showPreloader: true });
    if (isLost) this.unanswered.add(id);
    if (!refusal) return outcome === 'done';
    const isGone = outcome === 'refused' && this.unanswered.has(id);
    if (!isGone) showError(refusal);
    return isGone;
  }
}
