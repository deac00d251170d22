import { randomUUID } from 'node:crypto'
import { join } from 'node:path'
import { z } from 'zod'
import { text } from '../../common/checks'
import { parseJsonOrNull } from '../../common/parseJsonOrNull'
import { enqueue, readIfThere, writeFileAtomic } from './atomicFile'
import { exists } from './files'
import { log } from './log'

const named = z.object({ name: text, folder: text }).nullable().catch(null)

/**
 * Tells this computer from others that work on the same projects. A data folder that was copied is that of another
 * one; one that was moved stays the same.
 */
export function computerName(appDataDir: string): Promise<string> {
  const file = join(appDataDir, 'computer.json')
  return enqueue(file, async () => {
    const kept = named.parse(parseJsonOrNull((await readIfThere(file)) ?? ''))
    if (kept?.folder === appDataDir) return kept.name
    const hasMoved = kept && !(await exists(kept.folder))
    const name = hasMoved ? kept.name : randomUUID()
    await writeFileAtomic(file, JSON.stringify({ name, folder: appDataDir })).catch((error) =>
      log.warn('[computer] its name is not kept', error),
    )
    return name
  })
}
