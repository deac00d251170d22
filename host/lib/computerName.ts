import { randomUUID } from 'node:crypto'
import { hostname } from 'node:os'
import { join } from 'node:path'
import { z } from 'zod'
import { text } from '../../common/checks'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import { enqueue, readIfThere, writeFileAtomic } from './atomicFile'

const named = z.object({ name: text, place: text }).nullable().catch(null)

/** A Mac is called differently in each network. */
const host = process.platform === 'darwin' ? '' : hostname()

/** Tells this computer from others that work on the same projects, also where its data folder was copied to them. */
export function computerName(appDataDir: string): Promise<string> {
  const file = join(appDataDir, 'computer.json')
  const place = `${host} ${appDataDir}`
  return enqueue(file, async () => {
    const kept = named.parse(parseJsonOrNull((await readIfThere(file)) ?? ''))
    if (kept?.place === place) return kept.name
    const name = randomUUID()
    await writeFileAtomic(file, JSON.stringify({ name, place }))
    return name
  })
}
