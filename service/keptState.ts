import { readFile, rename } from 'node:fs/promises'
import { z } from 'zod'
import { list, record, text } from '../common/checks'
import type { DeviceLogin } from './deviceLogins'
import { type Account, emptyState, newAccount, type ServiceState, type Session } from './state'

const form = z.object({
  accounts: z.array(
    z.looseObject({ user: z.looseObject({ id: text, name: text }) }).and(record<Account>()),
  ),
  sessions: list<Session>(),
  deviceLogins: list<DeviceLogin>(),
})

/** What the last run kept. A damaged file is put aside, and everyone signs in anew. */
export async function readState(file: string): Promise<ServiceState> {
  const kept = await readFile(file, 'utf8').catch(() => null)
  if (kept === null) return emptyState()
  try {
    const state = form.parse(JSON.parse(kept))
    // An earlier version may not have known all that belongs to an account.
    const accounts = state.accounts.map((account) => ({ ...newAccount(''), ...account }))
    return { ...state, accounts }
  } catch {
    await rename(file, `${file}.damaged`).catch(() => {})
    return emptyState()
  }
}
