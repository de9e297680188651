/*
 * Checks a deployment's settings before a build uses them. The file is parsed as JSON, then
 * written into a temporary folder as TypeScript and compiled against the client's own settings
 * type; last, its server address is matched with a pattern. A step that refuses throws an error
 * naming the file, so later steps never see settings that failed earlier.
 */
import { spawnSync } from 'node:child_process';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { root } from './setup.mjs';

/** Lets the compiler compare settings with their type. Answers the lines that don't fit, each with the reason. */
async function findMistakes(settings) {
  const type = JSON.stringify(join(root, 'app/settings'));
  // Indenting gives each property a line of its own, so that a line number from the compiler leads
  // back to one setting.
  const source = `import type { GivenSettings } from ${type};
(${JSON.stringify(settings, null, 1)}) satisfies GivenSettings;`;
  const project = {
    extends: join(root, 'tsconfig.json'),
    compilerOptions: { types: [] },
    include: [],
    files: ['settings.ts'],
  };
  const folder = await mkdtemp(join(tmpdir(), 'settings-'));
  await writeFile(join(folder, 'settings.ts'), source);
  await writeFile(join(folder, 'tsconfig.json'), JSON.stringify(project));
  const tsc = join(root, 'node_modules/.bin/tsc');
  const { stdout } = spawnSync(tsc, ['-p', folder, '--pretty', 'false'], { encoding: 'utf8' });
  await rm(folder, { recursive: true });
  const lines = source.split('\n');
  // An error at "(3,2)" turns into the text of lines[2], the first setting after the import and
  // the opening bracket. An empty answer means that nothing was reported.
  return stdout.replace(/^.*?\((\d+),\d+\): error TS\d+/gm, (_, line) => lines[line - 1].trim()).trim();
}

/** Reads the settings of one deployment. Fails when the client wouldn't understand them. */
export async function readSettings(file) {
  const refuse = (reason) => {
    throw new Error(`${file} can't be used.\n${reason}`);
  };
  const text = await readFile(file, 'utf8').catch(({ message }) => refuse(message));
  let settings;
  try {
    settings = JSON.parse(text);
  } catch ({ message }) {
    refuse(message);
  }
  const mistakes = await findMistakes(settings);
  if (mistakes) refuse(mistakes);
  const { serviceUrl } = settings;
  if (serviceUrl !== undefined && !/^https?:\/\/\S*[^\s/]$/.test(serviceUrl)) {
    refuse(`"serviceUrl": "${serviceUrl}": It must be a whole address, without a "/" at its end.`);
  }
  return settings;
}
