/*
 * Checks that arguments rebuilt from a parsed command line lead to the same data folder and
 * service, even when an option-like link is appended to them.
 */
import { expect, test } from 'vitest'
import { argumentsForLinks, parseCommandLine } from './commandLine'

test.each([[[]], [['--user-data=Tài liệu/-a "b" c', '--service=https://example.com/quorvane']]])(
  'a link comes to the application that was started with %j',
  (args) => {
    const { appDataDir, service } = parseCommandLine(args)
    // After the '--' this counts as a positional, so it must not replace the data folder.
    const link = '--user-data=elsewhere'
    const started = parseCommandLine([...argumentsForLinks(parseCommandLine(args)), link])
    expect(started).toMatchObject({ appDataDir, service })
  },
)
