import { readdir, readFile } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** Every source file of these folders that ends so. */
export async function files(folders, ...endings) {
  const found = [];
  for (const folder of folders) {
    for (const name of await readdir(join(root, folder), { recursive: true })) {
      if (endings.some((ending) => name.endsWith(ending))) found.push(join(folder, name));
    }
  }
  return found.sort();
}

/** Where screens are published, by the name of a folder in which they lie. The others are published under pages/. */
const HOMES = { corpPages: 'corpPages', newPages: 'pages/newPages', root: '' };

/** Screens are published flat. What lies in a folder "root" stands beside the index page. */
function publishedName(file) {
  const folder = file.split('/').findLast((name) => name in HOMES);
  return join(folder ? HOMES[folder] : 'pages', basename(file).replace(/\.ts$/, '.js'));
}

/**
 * Reads the files of all screens. A page names its controller, scripts and styles;
 * a document stands alone, in a window of its own.
 */
export async function readScreens(folders) {
  const sources = new Map();
  for (const file of await files(folders, 'Controller.ts', '.html', '.css')) {
    const name = publishedName(file);
    if (sources.has(name)) throw new Error(`${file} and ${sources.get(name)} would get the same address.`);
    sources.set(name, file);
  }
  const pages = new Map();
  const documents = new Map();
  for (const [name, file] of sources) {
    if (!name.endsWith('.html')) continue;
    const text = await readFile(join(root, file), 'utf8');
    const links = [...text.matchAll(/(?:src|href)="([^"]+)"/g)].map(([, address]) => join(dirname(name), address));
    const linked = links.filter((link) => sources.has(link)).map((link) => ({ name: link, file: sources.get(link) }));
    if (text.startsWith('<!doctype')) documents.set(name, { file, linked });
    else {
      const missing = links.find((link) => !sources.has(link));
      if (missing) throw new Error(`${file} names ${missing}, which does not exist.`);
      const said = (attribute) => text.match(new RegExp(`${attribute}="([^"]+)"`))?.[1];
      pages.set(name, {
        name: said('data-page'),
        controller: said('data-controller'),
        isInner: / data-inner\b/.test(text) || undefined,
        linked,
      });
    }
  }
  return { pages, documents };
}
