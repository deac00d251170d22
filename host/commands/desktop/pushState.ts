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
  const { credentials, persistentIds = [] } = stateForm.safeParse(stored).data ?? {}
  const { secret, protectedSecret } = await findSecret(credentials, secrets)
  return {
    credentials: { secret },
    persistentIds,
    save(persistentIds: string[]) {
      const state = { credentials: protectedSecret, persistentIds }
      return enqueueWrite(file, JSON.stringify(state)).catch(warn)
    },
  }
}

async function findSecret(stored: z.infer<typeof stateForm>['credentials'], secrets: Secrets) {
  if (typeof stored === 'string') {
    const secret = await secrets.reveal(stored).catch(() => null)
    // To protect it again would take a program of its own at each start.
    if (secret !== null) return { secret, protectedSecret: stored }
  }
  const secret = typeof stored === 'object' ? stored.secret : randomBytes(32).toString('hex')
  // Where nothing can be protected, the device is a new one after each start.
  return { secret, protectedSecret: await secrets.protect(secret).catch(() => undefined) }
}

const warn = (error: unknown) => log.warn('[push] không lưu được trạng thái', error)
