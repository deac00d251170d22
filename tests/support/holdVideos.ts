import type { ChildProcess } from 'node:child_process'
import { subscribe, unsubscribe } from 'node:diagnostics_channel'
import { onTestFinished } from 'vitest'

/**
 * Lets FFmpeg finish the next video of a batch and holds the others where it can, so that no batch is
 * over before its test breaks it off. What is held can still be ended. Without sounds to mix, videos are
 * made without FFmpeg.
 */
export function holdVideosAfterNext() {
  let started = 0
  const hold = (message: unknown) => {
    const { process: program } = message as { process: ChildProcess }
    program.once('spawn', () => {
      const isVideo = program.spawnargs.some((argument) => argument.includes('task_'))
      if (isVideo && ++started > 1) program.kill('SIGSTOP')
    })
  }
  if (process.platform === 'win32') return // it knows no such signal
  subscribe('child_process', hold)
  onTestFinished(() => void unsubscribe('child_process', hold))
}
