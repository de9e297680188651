import { isPlainObject } from '../../app/utils';

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** What an outside service says. It may have written its answer as text, even twice. */
export function answerOf(reply: unknown): string {
  if (typeof reply === 'string') {
    const content = parsed(reply);
    return typeof content === 'string' || isPlainObject(content) ? answerOf(content) : reply;
  }
  const { data, message } = (reply ?? {}) as { data?: unknown; message?: string };
  return data ? answerOf(data) : (message ?? '');
}
