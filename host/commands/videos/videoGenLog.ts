import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { logsDir } from '../../lib/log'
import type { Desktop } from '../../shell/Shell'

let runStart: number | null = null
let previousLine: number | null = null

/** Starts the timed trace of one batch of videos; the trace before it goes. */
export function vgDebugBeginRun(title: string) {
  runStart = Date.now()
  previousLine = null
  write('', 'w')
  const bars = '═'.repeat(8)
  vgDebug(`${bars} ${title} ${bars}`)
}

export function vgDebug(message: string) {
  const now = Date.now()
  const sincePrevious = now - (previousLine ?? now)
  const sinceStart = now - (runStart ?? now)
  previousLine = now
  write(`[${clock.format(now)}] (+${sincePrevious}ms | T${sinceStart}ms) ${message}\n`, 'a')
}

/** The log's path, with the file in place; null when there is no folder for logs. */
export function vgDebugEnsureFile() {
  write('', 'a')
  return logPath()
}

/** Shows the log in the file manager, for a user who is to send it on. */
export async function revealVideoGenLog(desktop: Desktop) {
  const path = vgDebugEnsureFile()
  if (path) await desktop.reveal(path)
}

const clock = new Intl.DateTimeFormat('en-GB', {
  hour: '2-digit',
  minute: '2-digit',
  second: '2-digit',
  fractionalSecondDigits: 3,
})

function logPath() {
  const folder = logsDir()
  return folder && join(folder, 'video-gen-debug.log')
}

function write(text: string, flag: 'a' | 'w') {
  const path = logPath()
  if (!path) return
  try {
    writeFileSync(path, text, { flag })
  } catch {
    // a trace that cannot be written must not stop the work it traces
  }
}
