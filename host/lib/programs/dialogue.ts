import { endWithHost } from './endWithHost'
import { readLines } from './readLines'
import { type ProgramOptions, startProgram } from './runProgram'

interface DialogueOptions extends Pick<ProgramOptions, 'env' | 'onStderr'> {
  /** Takes what the program says. */
  onLine: (line: string) => void
  /** Called when all that it said has been heard, or when it could not be started. */
  onEnd: (reason: string) => void
}

/** A program that it has started may hold on to its output. */
const LONGEST_LAST_OUTPUT_MS = 1000

/** Starts a program to speak with, in lines on its standard input and output. It ends with the host. */
export function startDialogue(
  program: string,
  args: string[],
  { env, onLine, onStderr, onEnd }: DialogueOptions,
) {
  const child = startProgram(program, args, { env })
  if (child instanceof Error) {
    setImmediate(onEnd, child.message)
    return { say() {}, kill() {} }
  }
  const forget = child.pid === undefined ? () => {} : endWithHost(child.pid)
  let end = (reason: string) => {
    end = () => {}
    onEnd(reason)
  }
  readLines(child.stdout, onLine)
  child.stderr.setEncoding('utf8').on('data', (chunk: string) => onStderr?.(chunk))
  child.stdin.on('error', () => {}) // its end tells the same
  child.on('error', ({ message }) => end(message))
  child.on('close', (code, signal) => end(`ended with ${signal ?? code}`))
  child.on('exit', (code, signal) => {
    forget()
    setTimeout(() => end(`ended with ${signal ?? code}`), LONGEST_LAST_OUTPUT_MS).unref()
  })
  return {
    say: (line: string) => void child.stdin.write(`${line}\n`),
    kill: () => void child.kill('SIGKILL'),
  }
}
