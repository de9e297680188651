/*
 * Runs the linter, the type check and the check of the texts side by side, then the tests, and
 * exits with 0 only when all four succeed.
 */
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { installPackages, requireChromium, root } from './setup.mjs';

installPackages();
requireChromium();

const run = (name, ...args) =>
  new Promise((resolve) => {
    const program = name === 'node' ? process.execPath : join(root, 'node_modules/.bin', name);
    spawn(program, args, { cwd: root, stdio: 'inherit' }).on('exit', (code) => resolve(code === 0));
  });

const passed = await Promise.all([run('biome', 'check'), run('tsc'), run('node', 'tools/texts.mjs', '--check')]);
// Runs even after a failed check, so that one call reports everything. Further arguments go to
// vitest.
passed.push(await run('vitest', 'run', ...process.argv.slice(2)));
process.exit(passed.every(Boolean) ? 0 : 1);
