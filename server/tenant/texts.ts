/*
 * Serves the text tables of the four languages in one answer, keyed by language, and keeps the
 * chosen language in the world, which all requests share.
 */
import { readFile } from 'node:fs/promises';
import { router } from '../../app/router';
import { type Endpoint, open, refuse } from '../endpoints';
import { project } from '../project';

const languages = ['zh-cn', 'zh-tw', 'en-us', 'id-id'];
const folder = new URL('resources/texts/', project);

/** The language that the client told last. */
export const seed = () => ({ language: 'zh-cn' });

async function table(language: string): Promise<[string, Record<string, string>]> {
  // The catch covers reading only: a missing table becomes an empty one, while malformed JSON
  // still rejects and, through Promise.all, fails the answer for the other languages too.
  const text = await readFile(new URL(`${language}.json`, folder), 'utf8').catch(() => '{}');
  return [language, JSON.parse(text)];
}

export const endpoints: Endpoint[] = [
  open.get(router.HTTP_COMMON_GETRESOURCES, async () => Object.fromEntries(await Promise.all(languages.map(table)))),

  open.get('m/Langs/changeLanguage', ({ world, query }) => {
    const { langCode = '' } = query;
    if (!languages.includes(langCode)) throw refuse('不支持的语言', 996);
    world.texts.language = langCode;
  }),
];
