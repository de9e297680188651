import { cp, mkdir, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { basename, dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import * as esbuild from 'esbuild';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));
export const dist = join(root, 'dist');

/** A tab without a page of its own gets the one that says that it is still to come. */
const TABS = [
  'pages/quickOrder',
  'pages/user',
  'corpPages/indexManage',
  'corpPages/orderListManage',
  'corpPages/receipt',
  'corpPages/productManage',
  'corpPages/channelIndex',
];

/** Screens are published flat: under corpPages/ when they lie in a folder of that name, else under pages/. */
const publishedFolder = (file) => (file.split('/').includes('corpPages') ? 'corpPages' : 'pages');

/** Every source file of these folders that ends so. */
async function files(folders, ...endings) {
  const found = [];
  for (const folder of folders) {
    for (const name of await readdir(join(root, folder), { recursive: true })) {
      if (endings.some((ending) => name.endsWith(ending))) found.push(join(folder, name));
    }
  }
  return found.sort();
}

/**
 * The framework's lite build always brings a colour system, computed at every start, a look at every click,
 * and bars and ripples of its own. Ours replace them.
 */
const leaner = {
  name: 'leaner',
  setup(build) {
    const unused =
      /\/(material-colors|clicks|navbar|toolbar|subnavbar|statusbar|touch-ripple|touch-highlight|service-worker)\.js$/;
    build.onResolve({ filter: unused }, ({ path, importer }) =>
      importer.includes('framework7') ? { path, namespace: 'unused' } : undefined,
    );
    build.onLoad({ filter: /.*/, namespace: 'unused' }, () => ({
      contents: 'export const materialColors = () => ({}); export default {};',
    }));
  },
};

/** One sprite of the icons that the sources name as icon('name') or icon: 'name'. */
async function sprite() {
  const names = new Set();
  for (const file of await files(['services', 'app', 'pages', 'corpPages'], '.ts')) {
    const source = await readFile(join(root, file), 'utf8');
    for (const [, name] of source.matchAll(/\bicon(?:\(|: )'([\w-]+)'/g)) names.add(name);
  }
  const symbols = await Promise.all(
    [...names].sort().map(async (name) => {
      const svg = await readFile(join(root, `node_modules/lucide-static/icons/${name}.svg`), 'utf8').catch(() => {
        throw new Error(`There is no icon "${name}".`);
      });
      const shapes = svg.slice(svg.indexOf('>', svg.indexOf('<svg')) + 1, svg.lastIndexOf('</svg>'));
      return `<symbol id="icon-${name}" viewBox="0 0 24 24">${shapes.replace(/\s+/g, ' ').trim()}</symbol>`;
    }),
  );
  return `<svg hidden>${symbols.join('')}</svg>`;
}

/** Lets the address imitate a phone around the client: it must be there before the client starts. */
const HOSTS = `<script>
      if (/[?&]host=/.test(location.search)) document.write('<script type="module" src="hosts.js"><\\/script>');
    </script>`;

/** Builds the client. Files of an earlier build that are no longer made are removed. */
export async function build({ production = false, outdir = dist } = {}) {
  const screenFolders = ['pages', 'corpPages', 'services'];
  const screens = await files(screenFolders, 'Controller.ts');
  const pages = await files(screenFolders, '.html', '.css');
  const entryPoints = [
    { in: join(root, 'main.ts'), out: 'main' },
    { in: join(root, 'resources/styles/main.css'), out: 'main' },
    ...screens.map((file) => ({ in: join(root, file), out: `${publishedFolder(file)}/${basename(file, '.ts')}` })),
    ...pages
      .filter((file) => file.endsWith('.css'))
      .map((file) => ({ in: join(root, file), out: `${publishedFolder(file)}/${basename(file, '.css')}` })),
  ];
  if (!production) entryPoints.push({ in: join(root, 'hosts/hosts.ts'), out: 'hosts' });

  const result = await esbuild.build({
    entryPoints,
    outdir,
    absWorkingDir: root,
    bundle: true,
    splitting: true,
    format: 'esm',
    target: 'es2020',
    minify: true,
    sourcemap: !production,
    chunkNames: 'parts/[hash]',
    external: ['*.svg', '*.png', '*.jpg'],
    logLevel: 'warning',
    metafile: true,
    write: false,
    plugins: [leaner],
  });

  // Nothing is touched before the whole client has been built.
  await rm(outdir, { recursive: true, force: true });
  for (const folder of ['pages', 'corpPages', 'parts']) await mkdir(join(outdir, folder), { recursive: true });
  for (const file of result.outputFiles) await writeFile(file.path, file.contents);
  for (const file of pages.filter((name) => name.endsWith('.html'))) {
    await cp(join(root, file), join(outdir, publishedFolder(file), basename(file)));
  }
  const built = pages.map((file) => `${publishedFolder(file)}/${basename(file, '.html')}`);
  for (const tab of TABS.filter((name) => !built.includes(name))) {
    await cp(join(root, 'pages/unbuilt/unbuilt.html'), join(outdir, `${tab}.html`));
  }
  for (const folder of ['img', 'theme', 'texts']) {
    await cp(join(root, 'resources', folder), join(outdir, folder), { recursive: true });
  }

  // The browser starts on main's parts at once instead of finding them one after another.
  const main = Object.entries(result.metafile.outputs).find(([name]) => name.endsWith('/main.js'))[1];
  const preloads = main.imports
    .filter((part) => part.kind === 'import-statement')
    .map((part) => `<link rel="modulepreload" href="${relative(outdir, join(root, part.path))}" />`);
  const index = await readFile(join(root, 'index.html'), 'utf8');
  await writeFile(
    join(outdir, 'index.html'),
    index
      .replace('<script type="module"', `${preloads.join('\n    ')}\n    ${production ? '' : HOSTS}\n    $&`)
      .replace('<body>', `$&\n    ${await sprite()}`),
  );
  return result.metafile;
}

export async function buildServer() {
  await esbuild.build({
    entryPoints: [join(root, 'server/main.ts'), join(root, 'server/startServer.ts')],
    outdir: join(root, 'dist-server'),
    outExtension: { '.js': '.mjs' },
    bundle: true,
    splitting: true,
    platform: 'node',
    format: 'esm',
    target: 'node20',
    packages: 'external',
    logLevel: 'warning',
  });
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const started = performance.now();
  await build({ production: process.argv.includes('--production') });
  console.log(`Built in ${Math.round(performance.now() - started)} ms: ${dist}`);
}
