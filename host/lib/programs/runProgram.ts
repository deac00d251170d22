import { type SpawnOptions, spawn } from 'node:child_process'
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
  /** Empty when `onLine` or `onOutput` took it. */
  stdout: string
  /** The last part when there was much; `lastStderrLine` reads the same in it. */
  stderr: string
}

export interface ProgramOptions
  extends Pick<SpawnOptions, 'cwd' | 'windowsHide' | 'windowsVerbatimArguments'> {
  /** Comes on top of the application's own environment. */
  env?: NodeJS.ProcessEnv
  /** All that the program reads. */
  input?: string
  /** What a program that ends with its input reads last, when the effect is interrupted. */
  lastInput?: string
  /** Takes the standard output, line by line. */
  onLine?: (line: string) => void
  /** Takes the standard output as it comes, where that is no text. The program waits for a promise. */
  onOutput?: (bytes: Buffer) => unknown
  onStderr?: (chunk: string) => void
}

/** A program that waits for a hanging driver or disk can't be killed until that answers. */
const LONGEST_END_MS = 1000

/**
 * Runs a program to its end, whatever that is; fails only when it can't be started. Interrupting
 * the effect kills the program, so none outlives the services, and lets go of its files.
 *
 * It is started without a shell, so an argument is only ever data.
 */
export const runProgram = (program: string, args: string[], options: ProgramOptions = {}) =>
  Effect.callback<ProgramEnd, Error>((resume) => {
    const { input, lastInput, onLine, onOutput, onStderr } = options
    const fail = (error: Error) => {
      log.warn('[program] not started', error.message)
      resume(Effect.fail(error))
    }
    const child = startProgram(program, args, options)
    if (child instanceof Error) return fail(child)
    child.on('error', fail)
    if (child.pid === undefined) return // the event brings the reason
    const forget = endWithHost(child.pid)

    child.stdin.on('error', () => {}) // it may end without reading its input
    if (lastInput === undefined) child.stdin.end(input)

    let stdout = ''
    let stderr = ''
    if (onLine) createInterface(child.stdout).on('line', onLine)
    else if (onOutput) {
      child.stdout.on('data', async (bytes) => {
        child.stdout.pause()
        await onOutput(bytes)
        child.stdout.resume()
      })
    } else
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
    const goneInTime = () => Promise.race([gone, setTimeout(LONGEST_END_MS, null, { ref: false })])
    return Effect.promise(async () => {
      child.stdout.destroy() // nobody waits for its last lines
      if (lastInput !== undefined) {
        child.stdin.end(lastInput)
        await goneInTime()
      }
      child.kill('SIGKILL')
      await goneInTime()
    })
  })

type StartOptions = Pick<ProgramOptions, 'cwd' | 'env' | 'windowsHide' | 'windowsVerbatimArguments'>

/** Some reasons are thrown instead of sent as an event, such as a command line that is too long. */
export function startProgram(
  program: string,
  args: string[],
  { cwd, env, windowsHide = true, windowsVerbatimArguments }: StartOptions,
) {
  try {
    return spawn(program, args, {
      cwd,
      env: { ...process.env, ...env },
      windowsHide, // no console window beside the program's own
      windowsVerbatimArguments,
    })
  } catch (error) {
    return error as Error
  }
}
