import { spawn } from 'node:child_process'
import { createInterface } from 'node:readline'
import { setTimeout } from 'node:timers/promises'
import { Effect } from 'effect'
import { log } from '../log'
import { shortenStderr } from '../media/errorOutput'
import { endWithHost } from './endWithHost'

export interface ProgramEnd {
  /** Null when a signal ended the program. */
  code: number | null
  signal: NodeJS.Signals | null
  /** Empty when `onLine` took it. */
  stdout: string
  /** The last part when there was much; `lastStderrLine` reads the same in it. */
  stderr: string
}

interface Options {
  /** Takes the standard output, line by line. */
  onLine?: (line: string) => void
  onStderr?: (chunk: string) => void
}

/** A program that waits for a hanging driver or disk can't be killed until that answers. */
const LONGEST_KILL_MS = 1000

/**
 * Runs a program to its end, whatever that is; fails only when it can't be started. Interrupting
 * the effect kills the program, so none outlives the services, and lets go of its files.
 */
export const runProgram = (program: string, args: string[], { onLine, onStderr }: Options = {}) =>
  Effect.callback<ProgramEnd, Error>((resume) => {
    const fail = (error: Error) => {
      log.warn('[program] not started', error.message)
      resume(Effect.fail(error))
    }
    const child = startProgram(program, args)
    if (child instanceof Error) return fail(child)
    child.on('error', fail)
    if (child.pid === undefined) return // the event brings the reason
    const forget = endWithHost(child.pid)

    let stdout = ''
    let stderr = ''
    if (onLine) createInterface(child.stdout).on('line', onLine)
    else
      child.stdout.setEncoding('utf8').on('data', (chunk: string) => {
        stdout += chunk
      })
    child.stderr.setEncoding('utf8').on('data', (chunk: string) => {
      stderr = shortenStderr(stderr + chunk)
      onStderr?.(chunk)
    })

    // All output has been read when the child closes; when it exits, some may still be on its way.
    child.on('close', (code, signal) => resume(Effect.succeed({ code, signal, stdout, stderr })))
    const gone = new Promise((resolve) => child.once('exit', resolve))
    gone.then(forget)
    return Effect.promise(() => {
      child.stdout.destroy() // nobody waits for its last lines
      child.kill('SIGKILL')
      return Promise.race([gone, setTimeout(LONGEST_KILL_MS, null, { ref: false })])
    })
  })

/** Some reasons are thrown instead of sent as an event, such as a command line that is too long. */
function startProgram(program: string, args: string[]) {
  try {
    return spawn(program, args, { stdio: ['ignore', 'pipe', 'pipe'], windowsHide: true })
  } catch (error) {
    return error as Error
  }
}
