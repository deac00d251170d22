import { createWriteStream, mkdirSync, renameSync, statSync, type WriteStream } from 'node:fs'
import { join } from 'node:path'
import { inspect } from 'node:util'

export type LogLevel = 'info' | 'warn' | 'error'

const LARGEST_LOG_BYTES = 5 * 1024 * 1024

let folder: string | null = null
let file: WriteStream | null = null

// The terminal may be closed before the application ends. A failed line would be logged, and fail too.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {})

/** Lines go to the console from the start, and to `<folder>/main.log` from this call on. */
export function startLog(logsFolder: string) {
  try {
    mkdirSync(logsFolder, { recursive: true })
    folder = logsFolder
    const path = join(logsFolder, 'main.log')
    const size = statSync(path, { throwIfNoEntry: false })?.size ?? 0
    if (size > LARGEST_LOG_BYTES) startAnew(path, join(logsFolder, 'main.old.log'))
    file = createWriteStream(path, { flags: 'a' })
    file.on('error', () => {
      file = null // a full disk must not end the application; the console still has the lines
    })
    return path
  } catch (error) {
    log.warn('[main] no log file', error)
    return null
  }
}

/** It grows on where another program has it open. */
function startAnew(path: string, old: string) {
  try {
    renameSync(path, old)
  } catch (error) {
    log.warn('[main] old log kept', error)
  }
}

export const logsDir = () => folder

function write(level: LogLevel, parts: unknown[]) {
  const text = parts
    .map((part) =>
      typeof part === 'string' ? part : inspect(part, { depth: 4, breakLength: 160 }),
    )
    .join(' ')
  const line = `[${new Date().toISOString()}] [${level}] ${text}`
  console[level](line)
  file?.write(`${line}\n`)
}

export const log = {
  info: (...parts: unknown[]) => write('info', parts),
  warn: (...parts: unknown[]) => write('warn', parts),
  error: (...parts: unknown[]) => write('error', parts),
}
