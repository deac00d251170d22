/*
 * Checks how the end of a task becomes the answer that the user sees. The first table feeds an
 * `Exit` of each kind to `intoTaskResult` and compares the error text; the second feeds typed
 * errors alone and compares the problem derived from them.
 */
import { Cause, Exit } from 'effect'
import { expect, test } from 'vitest'
import { CancelledError, FfmpegError, IoError, SilentFolderError } from '../errors'
import { intoTaskResult } from './taskResult'

const failure = new FfmpegError({ message: 'ffmpeg exited with code 1: no such file' })

// Only a cause with a single typed error is put into words. A defect, an interruption or two
// reasons at once give 'Unknown error', even where one of the two is `failure`, whose text is
// known.
test.each([
  ['success', Exit.succeed('ignored'), null],
  ['an error', Exit.fail(failure), 'FfmpegError: ffmpeg exited with code 1: no such file'],
  ['an error without a message', Exit.fail(new CancelledError()), 'CancelledError'],
  [
    'what the system refuses',
    Exit.fail(new IoError({ cause: new Error('ENOSPC') })),
    'IoError: ENOSPC',
  ],
  [
    'a full disk',
    Exit.fail(new IoError({ cause: new Error('ENOSPC: no space left on device, write') })),
    'IoError: no space left on device',
  ],
  ['a fault', Exit.die(new Error('')), 'Unknown error'],
  ['an interruption', Exit.interrupt(), 'Unknown error'],
  [
    'several errors',
    Exit.failCause(Cause.combine(Cause.fail(failure), Cause.die(failure))),
    'Unknown error',
  ],
])('tells how a task ended: %s', (_, exit, error) => {
  expect(intoTaskResult('task', '/out.mp4', exit)).toMatchObject({
    task_id: 'task',
    output_path: '/out.mp4',
    success: error === null,
    error,
  })
})

const ffmpeg = (message: string) => new FfmpegError({ message })
const system = (message: string) => new IoError({ cause: new Error(message) })
// The words alone don't decide: a refused permission is NOT_WRITABLE as an `IoError` but
// NOT_READABLE as an `FfmpegError`. A problem set on the error itself is passed on.
test.each([
  [ffmpeg('ffmpeg exited with code 228: No space left on device'), 'DISK_FULL'],
  [system('ENOSPC: no space left on device, write'), 'DISK_FULL'],
  [system("EACCES: permission denied, mkdir '/videos'"), 'NOT_WRITABLE'],
  [system("ENOENT: no such file or directory, access '/shop/videos'"), 'PROJECT_GONE'],
  [ffmpeg('Permission denied'), 'NOT_READABLE'],
  [ffmpeg('No such file or directory'), 'FILE_GONE'],
  [new IoError({ cause: 'the capture came back empty' }), undefined],
  [new SilentFolderError({ folder: '/clips' }), 'NO_ANSWER'],
  [new FfmpegError({ message: 'The file has no sound', problem: 'NO_SOUND' }), 'NO_SOUND'],
  [ffmpeg('Unknown encoder'), undefined],
])('names what the user can be told of: %s', (error, problem) => {
  expect(intoTaskResult('task', '', Exit.fail(error))).toMatchObject({ problem })
})
