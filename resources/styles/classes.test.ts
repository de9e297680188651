import { readdirSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { expect, test } from 'vitest';

const stylesIn = (folder: string) =>
  readdirSync(folder, { recursive: true })
    .map((name) => `${folder}/${name}`)
    .filter((name) => name.endsWith('.css'));

/** The selectors of each rule of a stylesheet. */
function rules(file: string): string[][] {
  const text = readFileSync(file, 'utf8')
    .replace(/\/\*.*?\*\//gs, '')
    .replace(/@keyframes[^{]*\{(?:[^{}]*\{[^{}]*\})*\s*\}/g, '');
  return [...text.matchAll(/([^{};]+)\{/g)]
    .map(([, list]) => list!.split(/,(?![^(]*\))/).map((selector) => selector.trim()))
    .filter(([first]) => !first!.startsWith('@'));
}

/** The selectors of a stylesheet, each with the classes that it names. */
const selectors = (file: string) =>
  rules(file)
    .flat()
    .map((selector) => ({ selector, classes: selector.match(/\.[\w-]+|\[data-page=.*?\]/g) ?? [] }));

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

test('no rule is lost on older phones, which ignore it whole for a selector that they don’t know', () => {
  const files = ['pages', 'corpPages', 'services', 'resources/styles'].flatMap(stylesIn);
  const lost = files.flatMap((file) =>
    rules(file)
      .filter(
        (list) => /:is\(|:where\(|:not\([^()]*,/.test(list.join()) || (list.length > 1 && /:has\(/.test(list.join())),
      )
      .map((list) => `${basename(file)}: ${list.join(', ')}`),
  );
  expect(lost).toEqual([]);
});
