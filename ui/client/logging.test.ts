/*
 * Checks the two outlets for errors: the line in the console and the report sent over the
 * telemetry channel. The real client runs in between, with only the global api replaced, so the
 * tests see the very record that the host would get.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { inBackground, reportActorError, reportError, reportStatusError } from './logging'
import { NativeCommandError } from './taggedError'

const invoke = vi.fn(async (..._: unknown[]) => {})
/**
 * Also keeps the expected errors out of the test output.
 */
const log = vi.spyOn(console, 'error').mockReturnValue()

beforeEach(() => {
  // Stubbed anew before each test, since one of them takes the host away.
  vi.stubGlobal('api', { invoke })
  vi.clearAllMocks()
})

test('a report of something that is no error object', () => {
  reportError('drive_auto_backup_failed', 'quota')
  expect(invoke.mock.calls).toEqual([
    [
      'telemetry:error',
      { context: 'drive_auto_backup_failed', name: 'NonError', message: 'quota', props: {} },
    ],
  ])
})

test('a failed actor is logged and reported with its name and stack', () => {
  const error = new TypeError('no list')
  reportActorError('project_init_failed')({ event: { error } })
  expect(log).toHaveBeenCalledWith('[project_init_failed] no list')
  expect(invoke).toHaveBeenCalledWith('telemetry:error', {
    context: 'project_init_failed',
    name: 'TypeError',
    message: 'no list',
    stack: error.stack,
    props: {},
  })
})

test('a request that the host refused is reported with the code of its system', () => {
  // The report joins the name of the outer error with the name and code of its cause, giving
  // "NativeCommandError < IoError ENOSPC".
  const cause = Object.assign(new Error('no space left on device'), {
    name: 'IoError',
    code: 'ENOSPC',
  })
  reportError('project_create_failed', new NativeCommandError({ command: 'createProject', cause }))
  expect(invoke).toHaveBeenCalledWith(
    'telemetry:error',
    expect.objectContaining({ kind: 'NativeCommandError < IoError ENOSPC' }),
  )
})

test('only the status "error" is reported', () => {
  reportStatusError('ffmpeg_missing', { status: 'ready' })
  expect(invoke).not.toHaveBeenCalled()
  reportStatusError('ffmpeg_missing', { status: 'error' })
  // The result carries no error text, so "unknown" stands in for it.
  expect(log).toHaveBeenCalledWith('[ffmpeg_missing] unknown')
  expect(invoke).toHaveBeenCalledWith(
    'telemetry:error',
    expect.objectContaining({ name: 'Error', message: 'unknown' }),
  )
})

test('reporting does not fail without a host', () => {
  // Reading from the missing api throws within an async function, so it becomes a rejection that
  // reportError swallows.
  vi.stubGlobal('api', undefined)
  expect(() => reportError('renderer_uncaught_error', new Error('late'))).not.toThrow()
})

test('work in the background that fails leaves a line that says what failed', async () => {
  inBackground(Promise.reject(new NativeCommandError({ command: 'trashItem', cause: 'no trash' })))
  // inBackground returns nothing to wait for, hence the polling.
  await expect.poll(() => log).toHaveBeenCalledWith('NativeCommandError: trashItem: no trash')
})
