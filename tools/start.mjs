import { spawn } from 'node:child_process';
import { watch } from 'node:fs';
import { join } from 'node:path';
import { installPackages, root } from './setup.mjs';

installPackages();
const { build, buildServer } = await import('./build.mjs');
await Promise.all([build(), buildServer()]);

const server = spawn(process.execPath, [join(root, 'dist-server/main.mjs')], { cwd: root, stdio: 'inherit' });
server.on('exit', (code) => process.exit(code ?? 1));
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => server.kill(signal));

// A saved file is in the browser at the next reload.
let waiting;
for (const folder of ['records', 'services', 'app', 'pages', 'corpPages', 'hosts', 'resources']) {
  watch(join(root, folder), { recursive: true }, () => {
    clearTimeout(waiting);
    waiting = setTimeout(() => build().catch((error) => console.error(error.message)), 100);
  });
}
