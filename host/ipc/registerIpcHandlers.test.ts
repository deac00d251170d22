/*
 * Checks what becomes of a request whose page goes away before the answer: saves still finish,
 * while a question about a file is cut off. A real runtime works in a temporary folder that all
 * tests share, and each request gets its own handlers and its own page signal.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Host } from '../commands/room'
import { makeRuntime } from '../runtime'
import { registerIpcHandlers } from './registerIpcHandlers'

let appDataDir: string
let runtime: ReturnType<typeof makeRuntime>
beforeAll(async () => {
  appDataDir = await mkdtemp(join(tmpdir(), 'requests-'))
  runtime = makeRuntime({ appDataDir, resourcesDir: '', downloadDir: '', assetsDir: '' })
})
afterAll(async () => {
  await runtime.dispose()
  await rm(appDataDir, { recursive: true })
})

/** Answers one request of a page that goes at once. */
function answerAndLeave(name: string, given: unknown) {
  const page = new AbortController()
  const { answer } = registerIpcHandlers({
    runToEnd: runtime.runPromise,
    window: { pageGone: page.signal },
    folders: { appDataDir },
    quitting: new AbortController().signal,
    sender: () => () => {},
  } as object as Host)
  const answered = answer(name, [given]) as Promise<unknown>
  // The handler has already been called by now, as nothing is awaited before it, so the page goes
  // while the work is under way.
  page.abort()
  return answered
}

const pools = { vOpen: [], vBody: [], vEnd: [], aOpen: [], aBody: [], aEnd: [] }

test.each([
  ['draft:save', { name: 'voice', text: '{}' }],
  ['save_pools', { pools }],
  ['save_workflow_state', { state: {} }],
])('%s saves what a page has sent that has gone since', async (name, given) => {
  const place = { projectDir: appDataDir, storageDir: appDataDir }
  // Needs no expectation: a save that was cut off would reject and fail the test.
  await answerAndLeave(name, { ...place, ...given })
})

test('what a page wanted to know ends with it', async () => {
  await expect(answerAndLeave('fs:exists', appDataDir)).rejects.toThrow()
})
