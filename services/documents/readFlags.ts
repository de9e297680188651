import { rest } from '../../app/rest';
import { showError } from '../ui';

interface Question<Flags> {
  url: string;
  params: object;
  /** The answer when the server refuses, or has none: the documents show without buttons. */
  none: Flags;
  /** The user doesn't wait for it. */
  quiet?: boolean;
}

/** Asks what can be done with documents as they stand now. Answers nothing when the server doesn't. */
export async function readFlags<Flags>({ none, ...question }: Question<Flags>): Promise<Flags | undefined> {
  let refused: Flags | undefined;
  const reply = await rest.postData<Flags | null>({
    ...question,
    isRead: true,
    error: (refusal) => {
      refused = none;
      showError(refusal);
    },
  });
  return reply ? (reply.data ?? none) : refused;
}
