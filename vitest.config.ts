import { defineConfig } from 'vitest/config';

export default defineConfig({
  test: {
    // A browser keeps two processors busy.
    maxWorkers: '50%',
    projects: [
      { test: { name: 'rules', include: ['{records,resources,app,services,pages,corpPages,server}/**/*.test.ts'] } },
      {
        test: {
          name: 'journeys',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tests/build.ts',
          // Each of its steps has a limit of its own.
          testTimeout: 90_000,
          // On a busy machine a message may be gone before the browser's driver has looked.
          retry: process.env.CI ? 2 : 0,
          hookTimeout: 60_000,
          // As patient as the browser's driver.
          expect: { poll: { timeout: process.env.CI ? 20_000 : 8000 } },
        },
      },
    ],
  },
});
