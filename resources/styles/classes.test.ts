import { readdirSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { expect, test } from 'vitest';

const stylesIn = (folder: string) =>
  readdirSync(folder, { recursive: true })
    .map((name) => `${folder}/${name}`)
    .filter((name) => name.endsWith('.css'));

/** The selectors of a stylesheet, each with the classes that it names. */
function selectors(file: string) {
  const rules = readFileSync(file, 'utf8')
    .replace(/\/\*.*?\*\//gs, '')
    .replace(/@keyframes[^{]*\{(?:[^{}]*\{[^{}]*\})*\s*\}/g, '');
  return [...rules.matchAll(/([^{};]+)\{/g)]
    .flatMap(([, list]) => list!.split(/,(?![^(]*\))/))
    .map((selector) => selector.trim())
    .filter((selector) => !selector.startsWith('@'))
    .map((selector) => ({ selector, classes: selector.match(/\.[\w-]+|\[data-page=.*?\]/g) ?? [] }));
}

test('each rule of a screen’s stylesheet names a class of its own, since the stylesheets of all screens stay', () => {
  const styled = new Map<string, Set<string>>();
  // The scanner has a window of its own.
  const screens = ['pages', 'corpPages', 'services'].flatMap(stylesIn).filter((file) => !file.endsWith('barCode.css'));
  for (const file of [...screens, ...stylesIn('resources/styles')]) {
    for (const { classes } of selectors(file)) {
      for (const name of classes) styled.set(name, (styled.get(name) ?? new Set()).add(file));
    }
  }
  const clashes = screens.flatMap((file) =>
    selectors(file)
      .filter(({ classes }) => classes.every((name) => styled.get(name)!.size > 1))
      .map(({ selector }) => `${basename(file)}: ${selector}`),
  );
  expect(clashes).toEqual([]);
});
