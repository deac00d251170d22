import { availableParallelism } from 'node:os'
import { defineConfig } from 'vitest/config'

const MINUTE = 60_000

/**
 * A limit only ends what hangs, so it is far longer than anything takes, also beside much other work.
 * It is shorter for a single wait than for a test, so that the failure tells what never came.
 */
const LONGEST_WAIT_MS = 3 * MINUTE
const LONGEST_TEST_MS = 10 * MINUTE

declare module 'vitest' {
  interface ProvidedContext {
    /** For waits that don't go through `expect.poll`, such as those of a browser. */
    longestWaitMs: number
  }
}

export default defineConfig({
  test: {
    silent: 'passed-only',
    env: { ORT_DISABLE_TELEMETRY: '1' }, // for models that run inside a test
    css: { include: /studio\.css/ }, // what covers a button there is part of the tests
    testTimeout: LONGEST_TEST_MS,
    hookTimeout: LONGEST_TEST_MS,
    expect: { poll: { timeout: LONGEST_WAIT_MS } },
    // A single worker would run all files of the page in one document, with the stand-ins of each other.
    maxWorkers: Math.max(2, availableParallelism() - 1),
    provide: { longestWaitMs: LONGEST_WAIT_MS },
    projects: [
      {
        extends: true,
        test: {
          name: 'quick',
          include: ['{common,host,service}/**/*.test.ts', 'scripts/**/*.test.{ts,mjs}'],
          globalSetup: 'scripts/buildFixtures.mjs',
        },
      },
      {
        extends: true,
        test: {
          name: 'page',
          include: ['ui/**/*.test.{ts,tsx}'],
          environment: 'happy-dom',
          setupFiles: 'ui/testing/host.ts',
          pool: 'vmThreads', // makes a document for each file in a fifth of the time
          css: { include: /theme\.css/ },
        },
      },
      {
        extends: true,
        test: {
          name: 'app',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tests/support/build.ts',
        },
      },
    ],
  },
})
