import { rest } from '../../app/rest';
import { showError } from '../ui';

/** Deletes files that were saved with a document. */
export class FileDeletion {
  /** Those of which no answer came: when the server refuses the next try, they are gone already. */
  private readonly unanswered = new Set<number>();

  /** Answers whether the file is gone, by this request or by one before. If the server refuses, the user has been told why. */
  async send(id: number, url: string, params: object): Promise<'now' | 'before' | undefined> {
    // Without a network no request gets there.
    const mayArrive = navigator.onLine;
    const { outcome, refusal, isLost } = await rest.write({ url, params, showPreloader: true });
    if (isLost && mayArrive) this.unanswered.add(id);
    if (refusal) showError(refusal);
    if (outcome === 'done') return 'now';
    return refusal && outcome === 'refused' && this.unanswered.has(id) ? 'before' : undefined;
  }
}
