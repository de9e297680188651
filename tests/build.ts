import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { TestProject } from 'vitest/node';
// @ts-expect-error a plain script
import { build } from '../tools/build.mjs';
// @ts-expect-error a plain script
import { requireChromium } from '../tools/setup.mjs';

declare module 'vitest' {
  interface ProvidedContext {
    client: string;
    chromium: string;
  }
}

/** Builds the client once for all journeys, apart from the one in use. */
export default async function setup(project: TestProject) {
  project.provide('chromium', requireChromium());
  const outdir = await mkdtemp(join(tmpdir(), 'client-'));
  await build({ outdir, folders: ['tests/pages'] });
  project.provide('client', outdir);
  return () => rm(outdir, { recursive: true, force: true });
}
