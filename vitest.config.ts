import { defineConfig } from 'vitest/config'

/** What a test waits for may take long beside all the others. */
const onBusyMachine = { poll: { timeout: 10_000 } }

export default defineConfig({
  test: {
    silent: 'passed-only',
    projects: [
      {
        test: {
          name: 'quick',
          include: ['{common,host,service}/**/*.test.ts', 'scripts/**/*.test.{ts,mjs}'],
          testTimeout: 30_000, // some run FFmpeg, beside other tests that do
          hookTimeout: 30_000,
          expect: onBusyMachine,
        },
      },
      {
        test: {
          name: 'page',
          include: ['ui/**/*.test.{ts,tsx}'],
          environment: 'happy-dom',
          setupFiles: 'ui/testing/host.ts',
          testTimeout: 30_000,
          expect: onBusyMachine,
          pool: 'vmThreads', // makes a document for each file in a fifth of the time
          css: { include: /theme\.css/ },
        },
      },
      {
        test: {
          name: 'app',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tests/support/build.ts',
          testTimeout: 60_000,
          hookTimeout: 60_000,
          expect: onBusyMachine,
        },
      },
    ],
  },
})
