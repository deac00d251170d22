import { existsSync, lstatSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

const MOST_FOLDERS = 6

/**
 * The nearest `.env` file, from the application's folder upward. It may name programs that are started,
 * so one that somebody else has put into a folder above, such as /tmp, doesn't count.
 */
export function findEnvFile(folder = import.meta.dirname): string | null {
  // Windows tells no owners, but 0 for each. There, whoever may write above the application can usually
  // change the application too.
  const trusted = [0, process.getuid?.(), lstatSync(folder).uid]
  for (let visited = 0; visited < MOST_FOLDERS; visited++) {
    const file = join(folder, '.env')
    if (existsSync(file) && trusted.includes(lstatSync(file).uid)) return file
    folder = dirname(folder)
  }
  return null
}

/** Sets the variables of the nearest `.env` file that the environment does not have yet. */
export function loadDotEnv(file = findEnvFile()) {
  if (!file) return
  let text: string
  try {
    text = readFileSync(file, 'utf8')
  } catch {
    return
  }
  for (const line of text.split('\n').map((line) => line.trim())) {
    const equals = line.indexOf('=')
    if (line.startsWith('#') || equals < 1) continue
    const value = line.slice(equals + 1).trim()
    process.env[line.slice(0, equals).trim()] ??= value.replace(/^['"]/, '').replace(/['"]$/, '')
  }
}
