import { randomBytes } from 'node:crypto'
import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { z } from 'zod'
import { text } from '../../../common/checks'
import { parseJsonOrNull } from '../../../common/parseJsonOrNull'
import { enqueue, enqueueWrite, readFileGraceful } from '../../lib/atomicFile'
import { log } from '../../lib/log'
import type { Secrets } from '../../shell/Shell'

const stateForm = z.object({
  /** The protected secret; earlier versions wrote it in the clear. */
  credentials: text
    .or(z.object({ secret: text }))
    .optional()
    .catch(undefined),
  persistentIds: z.array(text).catch([]),
})

const stateFile = (appDataDir: string) => join(appDataDir, 'push-receiver.json')

/** From now on this is another device, for which nothing waits. */
export async function forgetPushState(appDataDir: string) {
  const file = stateFile(appDataDir)
  await enqueue(file, () => rm(file, { force: true })).catch(warn)
}

/** What the push receiver finds again after a restart; a new device gets new credentials. */
export async function readPushState(appDataDir: string, secrets: Secrets) {
  const file = stateFile(appDataDir)
  const stored = parseJsonOrNull((await readFileGraceful(file).catch(() => null)) ?? '')
  const { credentials: found, persistentIds = [] } = stateForm.safeParse(stored).data ?? {}
  const isProtected = typeof found === 'string'
  const known = isProtected ? await secrets.reveal(found).catch(() => null) : found?.secret
  const secret = known ?? randomBytes(32).toString('hex')
  // To protect it takes a program of its own, so that isn't done again at each start. Where nothing
  // can be protected, the device is a new one after each start.
  const isKept = isProtected && known !== null
  const credentials = isKept ? found : await secrets.protect(secret).catch(() => undefined)
  return {
    credentials: { secret },
    persistentIds,
    save: (persistentIds: string[]) =>
      enqueueWrite(file, JSON.stringify({ credentials, persistentIds })).catch(warn),
  }
}

const warn = (error: unknown) => log.warn('[push] không lưu được trạng thái', error)
