import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync, watch } from 'node:fs';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { installPackages, root } from './setup.mjs';

// Looked at here, since a server that can't start is kept waiting until its files change.
process.env.PORT ||= '8080';
try {
  const server = createServer().listen(Number(process.env.PORT));
  await once(server, 'listening');
  server.close();
} catch ({ message }) {
  console.error(`Port ${process.env.PORT} can't be used. Choose another one in PORT. (${message})`);
  process.exit(1);
}

installPackages();
const { build, buildServer } = await import('./build.mjs');
await Promise.all([build(), buildServer()]);

// It starts anew when it has been built anew.
const main = join(root, 'dist-server/main.mjs');
const server = spawn(process.execPath, ['--watch', '--watch-preserve-output', main], { cwd: root, stdio: 'inherit' });
server.on('exit', (code) => process.exit(code ?? 1));
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal));

const withSubfolders = (folder) => [
  folder,
  ...readdirSync(folder, { withFileTypes: true })
    .filter((entry) => entry.isDirectory())
    .flatMap(({ name }) => withSubfolders(join(folder, name))),
];

/**
 * Builds after every change in these folders, or in these files of the root; what changes during a build waits for its
 * end. A watch on a file itself would end once an editor or git replaces it.
 */
function buildOnChange(folders, build, rootFiles = []) {
  let watches = [];
  let waiting;
  let isBuilding = false;
  const changed = () => {
    clearTimeout(waiting);
    waiting = setTimeout(async () => {
      if (isBuilding) return changed();
      isBuilding = true;
      watchFolders();
      await build().catch((error) => console.error(error.message));
      isBuilding = false;
    }, 100);
  };
  const watchFolders = () => {
    for (const watching of watches) watching.close();
    watches = folders.flatMap((name) => withSubfolders(join(root, name))).map((folder) => watch(folder, changed));
    watches.push(watch(root, (_event, name) => rootFiles.includes(name) && changed()));
  };
  watchFolders();
}

// A saved file is in the browser at the next reload.
buildOnChange(['records', 'services', 'app', 'pages', 'corpPages', 'hosts', 'resources'], build, [
  'main.ts',
  'globals.ts',
  'index.html',
]);
// The stand-in server contains records and the endpoint table.
buildOnChange(['server', 'records', 'app'], buildServer);
