import { existsSync, realpathSync, renameSync, rmSync } from 'node:fs';
import { cp, mkdir, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { basename, dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';
import * as esbuild from 'esbuild';
import { files, readScreens } from './screens.mjs';
import { readSettings } from './settings.mjs';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));
export const dist = join(root, 'dist');

/** Data that a page carries along. No text in it can end the element in which it stands. */
const dataElement = (id, data) =>
  `<script type="application/json" id="${id}">${JSON.stringify(data).replaceAll('<', '\\u003c')}</script>`;

/** The shapes of the icons that the sources name in icon(…) or after icon:, for the pages to carry along. */
async function readIcons() {
  const names = new Set();
  for (const file of await files(['services', 'app', 'pages', 'corpPages'], '.ts')) {
    const source = await readFile(join(root, file), 'utf8');
    for (const [, said] of source.matchAll(/\bicon(?:\(|: )(?=([^(),}\n]*))/g)) {
      for (const [, name] of said.matchAll(/'([\w-]+)'/g)) names.add(name);
    }
  }
  const shapes = await Promise.all(
    [...names].sort().map(async (name) => {
      const svg = await readFile(join(root, `node_modules/lucide-static/icons/${name}.svg`), 'utf8').catch(() => {
        throw new Error(`There is no icon "${name}".`);
      });
      const inside = svg.slice(svg.indexOf('>', svg.indexOf('<svg')) + 1, svg.lastIndexOf('</svg>'));
      return [name, inside.replace(/\s+/g, ' ').trim()];
    }),
  );
  return Object.fromEntries(shapes);
}

/** The texts of these sources in all languages. */
async function textsOf(sources) {
  const read = async (name) => JSON.parse(await readFile(join(root, `resources/texts/${name}.json`), 'utf8'));
  const all = await read('keys');
  const keys = {};
  for (const file of sources.filter((name) => name.endsWith('.ts'))) {
    const [, area, own] = /= texts\('(\w+)', '([\w-]+)'\)/.exec(await readFile(join(root, file), 'utf8')) ?? [];
    if (all[`${area}_${own}`]) keys[`${area}_${own}`] = all[`${area}_${own}`];
  }
  const used = Object.entries(keys).flatMap(([source, numbers]) =>
    Object.values(numbers).map((number) => `KLX_Dovrik_${source}_${number}`),
  );
  const tables = {};
  for (const language of ['zh-tw', 'en-us', 'id-id']) {
    const table = await read(language);
    tables[language] = Object.fromEntries(used.map((key) => [key, table[key]]));
  }
  return { keys, tables };
}

/** Lets the address imitate a phone around the client: it must be there before the client starts. */
const HOSTS = `<script>
      if (/[?&]host=/.test(location.search)) document.write('<script defer src="hosts.js"><\\/script>');
    </script>`;

/** For development: phones, and what the operator of a deployment puts into "lib". */
const STAND_INS = [
  { name: 'hosts.js', file: 'hosts/hosts.ts' },
  { name: 'lib/HvQelBridge.js', file: 'hosts/qel.ts' },
];

/**
 * The same page for a server that renders it, as a template of EJS: "<%=" escapes what it writes, "<%-" doesn't.
 * Each of the server's values may be absent.
 */
const asTemplate = (page) =>
  page
    .replace('Dovrik</title>', `<%= typeof theme === 'object' && theme && theme.cCorpName || 'Dovrik' %></title>`)
    .replace(
      '</head>',
      `<% if (typeof theme === 'object' && theme && theme.url) { %>
    <link rel="stylesheet" id="dynamic-style" href="<%= theme.url %>" /><% } %>
  </head>`,
    )
    .replace('<body>', `<body class="<%= typeof isMl !== 'undefined' && isMl ? 'merolin-content' : '' %>">`)
    .replace('</body>', `  <%- typeof defineMonitoring !== 'undefined' && defineMonitoring || '' %>\n  </body>`);

/**
 * Everything that is loaded later brings the client and the small shared pieces along. So each of the two stays
 * in one file, instead of being split up by what else uses it.
 */
const bringing = (pieces) => ({
  name: 'bringing',
  setup(build) {
    build.onResolve({ filter: /Controller\.ts$/ }, ({ path, kind }) =>
      kind === 'entry-point' ? { path: join(root, path), namespace: 'later' } : undefined,
    );
    build.onResolve({ filter: /^\./ }, async ({ path, kind, resolveDir }) => {
      if (kind !== 'dynamic-import') return undefined;
      const found = await build.resolve(path, { kind: 'import-statement', resolveDir });
      return { path: found.path, namespace: 'later' };
    });
    build.onLoad({ filter: /.*/, namespace: 'later' }, ({ path }) => {
      // The start waits for these, and they need nothing else.
      const brought = /\.json$|olderPhones\.ts$/.test(path) ? [] : pieces;
      return {
        contents: [
          ...['./main', ...brought].map((name) => `import '${name}';`),
          `export ${path.endsWith('.json') ? '{ default }' : '*'} from '${path}';`,
        ].join('\n'),
        resolveDir: root,
      };
    });
  },
});

/** Below this size a file of its own isn't worth asking for. */
const SMALL = 4096;

/** The modules that several screens share in files too small to be asked for one by one. */
function smallPieces({ outputs }) {
  const isMain = (file) => 'main.ts' in outputs[file].inputs;
  const isSmall = (file) =>
    !outputs[file].entryPoint &&
    outputs[file].bytes < SMALL &&
    outputs[file].imports.every(({ kind, path }) => kind !== 'import-statement' || isMain(path) || isSmall(path));
  return Object.keys(outputs)
    .filter((file) => file.endsWith('.js') && !isMain(file) && isSmall(file))
    .flatMap((file) => Object.keys(outputs[file].inputs))
    .map((name) => `./${name}`);
}

const entry = ({ name, file }) => ({ in: file, out: name.replace(/\.\w+$/, '') });

/** A file of the client with all that it takes, but for the main one. */
function withParts(file, outputs, main, found = new Set()) {
  if (file === main || found.has(file)) return found;
  found.add(file);
  for (const { kind, path } of outputs[file].imports) {
    if (kind === 'import-statement') withParts(path, outputs, main, found);
  }
  return found;
}

/** The page table of the client: the controller that draws each page, and all the files that it takes. */
function pageTable(pages, outputs, main, address) {
  const built = new Map();
  for (const [output, { entryPoint }] of Object.entries(outputs)) {
    if (entryPoint) built.set(entryPoint.replace('later:', '').replace(`${root}/`, ''), output);
  }
  const table = {};
  for (const [page, { name, controller, isInner, linked }] of pages) {
    // What has no file of its own is in the client's.
    const taken = linked.flatMap(({ file }) => [...withParts(built.get(file) ?? main, outputs, main)]);
    const ending = (end) => [...new Set(taken)].filter((file) => file.endsWith(end)).map(address);
    table[page] = { name, controller, isInner, scripts: ending('.js'), styles: ending('.css') };
  }
  return table;
}

/** The files that each module takes which the client imports itself, by the name that it has there. */
function moduleTable(outputs, main, address) {
  const imports = Object.values(outputs).flatMap((output) => output.imports);
  const modules = imports.filter(({ kind }) => kind === 'dynamic-import').map(({ path }) => path);
  return Object.fromEntries(
    modules.map((file) => [`./${basename(file)}`, [...withParts(file, outputs, main)].map(address)]),
  );
}

/** Builds the client into a new folder. */
async function buildInto(outdir, { app = false, production = app, deployment = {}, folders = [] }) {
  if (app && !deployment.serviceUrl) throw new Error('The app needs settings that name its server: "serviceUrl".');
  const { pages, documents } = await readScreens(['pages', 'corpPages', 'services', ...folders]);
  const styles = { name: 'main.css', file: 'resources/styles/main.css' };
  const settings = {
    outdir,
    absWorkingDir: root,
    bundle: true,
    format: 'esm',
    target: ['chrome84', 'ios14.1'],
    // They know both, but for odd cases that nobody writes.
    supported: { destructuring: true, 'optional-chain': true },
    minify: true,
    sourcemap: !production,
    external: ['*.svg', '*.png', '*.jpg'],
    logLevel: 'warning',
    metafile: true,
    write: false,
  };
  const screens = new Map([...pages.values()].flatMap(({ linked }) => linked.map((source) => [source.name, source])));
  // Browsers load no modules from a phone's own files. What older phones lack must be there before anything else runs.
  const plain = { ...settings, format: 'iife', inject: ['app/olderPhones.ts'] };
  const whole = () =>
    esbuild.build({
      ...plain,
      stdin: {
        contents: ['main.ts', styles.file, ...[...screens.values()].map(({ file }) => file)]
          .map((file) => `import './${file}';`)
          .join('\n'),
        resolveDir: root,
      },
      entryNames: 'parts/main-[hash]',
    });
  const bundle = (pieces) =>
    esbuild.build({
      ...settings,
      entryPoints: [{ name: 'main.js', file: 'main.ts' }, styles, ...screens.values()].map(entry),
      splitting: true,
      // A file whose name tells its content may be kept for good.
      entryNames: 'parts/[name]-[hash]',
      chunkNames: 'parts/[hash]',
      // Lets browsers prepare every function while the file is on its way, not one by one when they are called.
      banner: { js: '//# allFunctionsCalledOnLoad' },
      plugins: [bringing(pieces)],
    });
  const client = app ? await whole() : await bundle(smallPieces((await bundle([])).metafile));
  const alone = await esbuild.build({
    ...plain,
    inject: [...plain.inject, 'app/carriedTexts.ts'],
    entryPoints: [
      styles,
      ...[...documents.values()].flatMap(({ linked }) => linked),
      ...(production ? [] : STAND_INS),
    ].map(entry),
  });

  for (const { path, contents, text } of [...client.outputFiles, ...alone.outputFiles]) {
    await mkdir(dirname(path), { recursive: true });
    // `app/files.ts` says why. The word is as long, so that source maps stay right.
    await writeFile(path, path.endsWith('.js') ? text.replaceAll('import("./', 'obtain("./') : contents);
  }
  const icons = await readIcons();
  for (const [name, { file, linked }] of documents) {
    const text = await readFile(join(root, file), 'utf8');
    const sources = linked.flatMap((source) =>
      Object.values(alone.metafile.outputs).flatMap(({ entryPoint, inputs }) =>
        entryPoint === source.file ? Object.keys(inputs) : [],
      ),
    );
    const data =
      dataElement('settings', deployment) + dataElement('icons', icons) + dataElement('texts', await textsOf(sources));
    await writeFile(
      join(outdir, name),
      text.replace(/<body.*?>/, (body) => body + data),
    );
  }
  for (const folder of ['img', 'theme']) {
    await cp(join(root, 'resources', folder), join(outdir, folder), { recursive: true });
  }

  const { outputs } = client.metafile;
  const address = (file) => relative(outdir, join(root, file));
  const outputOf = (source, ending) =>
    Object.keys(outputs).find((file) => file.endsWith(ending) && source in outputs[file].inputs);
  const main = outputOf('main.ts', '.js');
  const data = {
    settings: deployment,
    pages: pageTable(pages, outputs, main, address),
    modules: moduleTable(outputs, main, address),
    icons,
  };
  const index = (await readFile(join(root, 'index.html'), 'utf8'))
    .replace('main.css', address(outputOf(styles.file, '.css')))
    .replace('main.js', address(main))
    .replace(
      '<script id="client" type="module"',
      `${production ? '' : HOSTS}\n    <script id="client" ${app ? 'defer' : 'type="module"'}`,
    )
    .replace(/<script type="application\/json" id="(\w+)"><\/script>/g, (_, id) => dataElement(id, data[id]));
  await writeFile(join(outdir, 'index.html'), index);
  if (!app) await writeFile(join(outdir, 'index.ejs'), asTemplate(index));
  return client.metafile;
}

function isRunning(pid) {
  try {
    return process.kill(pid, 0);
  } catch ({ code }) {
    return code !== 'ESRCH';
  }
}

/** Removes what this process has left beside the folder, and what builds have left that were killed. */
async function removeLeftovers(outdir) {
  const start = `${basename(outdir)}.building-`;
  for (const name of await readdir(dirname(outdir)).catch(() => [])) {
    if (!name.startsWith(start)) continue;
    const pid = Number.parseInt(name.slice(start.length), 10);
    if (pid === process.pid || !isRunning(pid)) await rm(join(dirname(outdir), name), { recursive: true, force: true });
  }
}

/** Puts a new build in the place of an earlier one. The folder is missing for no longer than it takes to rename two. */
export function takePlace(fresh, outdir) {
  try {
    if (existsSync(outdir)) renameSync(outdir, `${fresh}-earlier`);
  } catch (failure) {
    // What came with a container's image can't be renamed, only deleted.
    if (failure.code !== 'EXDEV') throw failure;
    rmSync(outdir, { recursive: true });
  }
  renameSync(fresh, outdir);
}

/**
 * Builds the client, with the settings of one deployment, for a web server or for the package of the app. An earlier
 * build stays until this one is whole, then none of its files is left.
 */
export async function build({ outdir = dist, ...options } = {}) {
  const fresh = `${outdir}.building-${process.pid}`;
  await removeLeftovers(outdir);
  try {
    const metafile = await buildInto(fresh, options);
    takePlace(fresh, outdir);
    return metafile;
  } finally {
    await removeLeftovers(outdir);
  }
}

/** Writes only what has changed: the stand-in server starts anew after that, and loses what it holds. */
export async function buildServer() {
  const outdir = join(root, 'dist-server');
  const { outputFiles } = await esbuild.build({
    entryPoints: [join(root, 'server/main.ts'), join(root, 'server/startServer.ts')],
    outdir,
    outExtension: { '.js': '.mjs' },
    bundle: true,
    platform: 'node',
    format: 'esm',
    target: 'node20',
    packages: 'external',
    logLevel: 'warning',
    write: false,
  });
  await mkdir(outdir, { recursive: true });
  for (const { path, contents } of outputFiles) {
    const earlier = await readFile(path).catch(() => undefined);
    if (!earlier?.equals(contents)) await writeFile(path, contents);
  }
}

const [, called = ''] = process.argv;
if (existsSync(called) && realpathSync(called) === realpathSync(fileURLToPath(import.meta.url))) {
  const started = performance.now();
  try {
    const { values, positionals } = parseArgs({
      options: { production: { type: 'boolean' }, app: { type: 'boolean' } },
      allowPositionals: true,
    });
    const [file] = positionals;
    await build({ ...values, deployment: file && (await readSettings(file)) });
    console.log(`Built in ${Math.round(performance.now() - started)} ms: ${dist}`);
  } catch (failure) {
    console.error(failure.message);
    process.exitCode = 1;
  }
}
