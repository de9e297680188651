import { actionFor } from '../../app/reply';
import { rest } from '../../app/rest';
import { showError } from '../ui';

/** Deletes files that were saved with a document. */
export class FileDeletion {
  /** Those of which no answer came: when the server refuses the next try, they are gone already. */
  private readonly unanswered = new Set<number>();

  /** Answers whether the file is gone; if not, the user has been told why. */
  async send(id: number, url: string, params: object): Promise<boolean> {
    const { unanswered } = this;
    let isGone = false;
    const reply = await rest.postData({
      url,
      params,
      showPreloader: true,
      error: (refusal) => {
        isGone = unanswered.has(id) && actionFor(refusal.code) === 'refused';
        if (!isGone) showError(refusal);
      },
      netError: () => void unanswered.add(id),
    });
    return isGone || !!reply;
  }
}
