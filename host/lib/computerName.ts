import { randomUUID } from 'node:crypto'
import { stat } from 'node:fs/promises'
import { join } from 'node:path'
import { z } from 'zod'
import { text } from '../../common/checks'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import { enqueue, readIfThere, writeFileAtomic } from './atomicFile'

const named = z.object({ name: text, place: text }).nullable().catch(null)

/**
 * Tells this computer from others that work on the same projects. Its data folder may have been copied to them, and then
 * that is another one on the disk.
 */
export function computerName(appDataDir: string): Promise<string> {
  const file = join(appDataDir, 'computer.json')
  return enqueue(file, async () => {
    const place = `${(await stat(appDataDir)).ino} ${appDataDir}`
    const kept = named.parse(parseJsonOrNull((await readIfThere(file)) ?? ''))
    if (kept?.place === place) return kept.name
    const name = randomUUID()
    await writeFileAtomic(file, JSON.stringify({ name, place }))
    return name
  })
}
