// Gives every text in the sources its resource key and keeps the tables of the four languages.
import { readdir, readFile, writeFile } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));
const tables = join(root, 'resources/texts');
const LANGUAGES = ['zh-cn', 'zh-tw', 'en-us', 'id-id'];

/**
 * Only a table that can't be read counts as empty, so a new language starts from nothing;
 * malformed JSON still fails.
 */
const readTable = async (name) => JSON.parse(await readFile(join(tables, `${name}.json`), 'utf8').catch(() => '{}'));

const sorted = (table) => Object.fromEntries(Object.entries(table).sort(([one], [other]) => (one < other ? -1 : 1)));

const toText = (literal) => literal.replace(/\\(.)/g, (_, character) => (character === 'n' ? '\n' : character));

/** A source is named by its folder at the top and its own name. */
function sourceOf(file) {
  // Splitting at the dot too lets a file at the top name its own area: "main.ts" gives main and
  // main, "pages/a/UserListController.ts" gives pages and userList.
  const [area] = file.split(/[/.]/);
  const name = basename(file, '.ts').replace(/Controller$/, '');
  return [area, name[0].toLowerCase() + name.slice(1)];
}

/** The texts of all sources: by source, as the resource keys name it. */
async function collect() {
  const found = {};
  const names = [];
  for (const folder of ['services', 'app', 'pages', 'corpPages']) {
    for (const name of await readdir(join(root, folder), { recursive: true })) names.push(join(folder, name));
  }
  for (const name of [
    'main.ts',
    ...names.filter((file) => file.endsWith('.ts') && !file.endsWith('.test.ts')).sort(),
  ]) {
    const source = await readFile(join(root, name), 'utf8');
    const declared = source.match(/= texts\('(\w+)', '([\w-]+)'\)/);
    if (!declared) continue;
    const [area, own] = sourceOf(name);
    if (declared[1] !== area || declared[2] !== own) {
      console.error(`${name} names its texts wrongly: write texts('${area}', '${own}').`);
      process.exit(1);
    }
    // Finds only calls of t whose first argument starts with a quoted literal. The lookbehind
    // passes over longer names and methods that end in t, such as "split(" or "x.t(".
    const texts = [...source.matchAll(/(?<![\w.])t\(\s*(?:'((?:[^'\\]|\\.)*)'|"((?:[^"\\]|\\.)*)")/g)];
    const key = `${declared[1]}_${declared[2]}`;
    // Files in different subfolders can share an area and a name; their texts then go into one
    // set, where duplicates fall away.
    found[key] ??= new Set();
    for (const [, single, double] of texts) found[key].add(toText(single ?? double));
  }
  return found;
}

/** Texts keep their keys; new ones get the next number of all. */
function assignKeys(found, old) {
  // Numbers are counted across all sources, not within each: if the highest is 000041, the next
  // new text gets 000042 wherever it stands. The 0 lets an empty table start with 000001.
  let last = Math.max(0, ...Object.values(old).flatMap((numbers) => Object.values(numbers).map(Number)));
  const keys = {};
  for (const source of Object.keys(found).sort()) {
    if (found[source].size === 0) continue;
    keys[source] = {};
    for (const text of found[source]) {
      const number = old[source]?.[text] ?? String(++last).padStart(6, '0');
      keys[source][text] = number;
    }
  }
  return keys;
}

const write = (name, table) => writeFile(join(tables, `${name}.json`), `${JSON.stringify(table, null, 1)}\n`);

/**
 * Stays in memory because "keys" is overwritten before the loop over the languages, which still
 * looks up translations by these earlier keys.
 */
const old = await readTable('keys');
const keys = assignKeys(await collect(), old);
const entriesOf = (keys) =>
  Object.entries(keys).flatMap(([source, numbers]) =>
    Object.entries(numbers).map(([text, number]) => [`KLX_Dovrik_${source}_${number}`, text]),
  );
const entries = entriesOf(keys);
/**
 * The order counts as well: moving a text within its source makes the table outdated, though no
 * number changes.
 */
const outdated = JSON.stringify(keys) !== JSON.stringify(old);

if (process.argv.includes('--check')) {
  if (outdated) {
    console.error('Texts have changed: run "npm run texts".');
    process.exit(1);
  }
} else {
  await write('keys', keys);
  for (const language of LANGUAGES) {
    const table = await readTable(language);
    // What one source has translated serves all, also after it has got another name.
    const translated = new Map(entriesOf(old).map(([key, text]) => [text, table[key]]));
    // The texts in the sources are the zh-cn ones, so that language never lacks any. In the others
    // a key's own translation goes before one borrowed from an equal text.
    const known = entries.map(([key, text]) => [
      key,
      language === 'zh-cn' ? text : (table[key] ?? translated.get(text)),
    ]);
    // Built from the current entries alone, so keys no longer in use drop out. Untranslated ones
    // are left out too, and are listed below at each run until someone adds them.
    await write(language, sorted(Object.fromEntries(known.filter(([, text]) => text !== undefined))));
    const missing = entries.filter((_, index) => known[index][1] === undefined);
    console.log(`${language}: ${entries.length - missing.length} of ${entries.length} texts`);
    for (const [key, text] of missing) console.log(`  to be translated: "${key}": ${JSON.stringify(text)}`);
  }
}
