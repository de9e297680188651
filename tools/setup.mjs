import { execFileSync, spawnSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));

/** Installs the packages when they are missing or older than the list of them. */
export function installPackages() {
  const installed = join(root, 'node_modules/.package-lock.json');
  const list = join(root, 'package-lock.json');
  if (existsSync(installed) && statSync(installed).mtimeMs >= statSync(list).mtimeMs) return;
  console.log('Installing packages …');
  execFileSync('npm', ['ci', '--no-audit', '--no-fund'], { cwd: root, stdio: 'inherit' });
}

/** Draws no windows and takes half the processor's time. */
const LIGHTEST = 'chromium-headless-shell';
const OTHERS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

function find(...names) {
  for (const name of names) {
    const found = spawnSync('sh', ['-c', 'command -v "$0"', name], { encoding: 'utf8' }).stdout.trim();
    if (found) return found;
  }
  return undefined;
}

/** The browser for the journeys; Debian gets the lightest when it has none, or another one. */
export function requireChromium() {
  const named = process.env.CHROMIUM;
  const found = find(named || LIGHTEST);
  if (found) return found;
  if (named) {
    console.error(`There is no program "${named}", which the variable CHROMIUM names.`);
    process.exit(1);
  }
  if (existsSync('/etc/debian_version') && process.getuid?.() === 0) {
    console.log('Installing Chromium …');
    execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit' });
    execFileSync('apt-get', ['install', '-y', '-qq', '--no-install-recommends', LIGHTEST, 'fonts-noto-cjk'], {
      stdio: 'inherit',
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    });
  }
  const other = find(LIGHTEST, ...OTHERS);
  if (other) return other;
  console.error('The journeys need Chromium. Install it, or name the program in the variable CHROMIUM.');
  process.exit(1);
}
