import { z } from 'zod'
import type { AffiliateProduct } from '../common/affiliate'
import { list, record, text } from '../common/checks'
import { parseJsonOrNull } from '../common/parseJsonOrNull'
import type { DeviceLogin } from './deviceLogins'
import type { ServiceOptions } from './options'
import type { PushSession } from './pushSender'
import type { Report } from './reports'
import { type Account, emptyState, newAccount, type ServiceState } from './state'
import type { ClaimedPost } from './tiktok/accountCap'
import type { SiteState } from './tiktok/siteState'
import type { KeptTemplate } from './titleTemplates'

const form = z.object({
  accounts: z.array(
    z.looseObject({ user: z.looseObject({ id: text, name: text }) }).and(record<Account>()),
  ),
  sessions: list<PushSession>(),
  deviceLogins: list<DeviceLogin>(),
  reports: list<Report>().default([]),
  titleTemplates: list<KeptTemplate>().default([]),
  tiktokClaims: list<ClaimedPost>().default([]),
  tiktokSite: record<SiteState>().default(() => emptyState().tiktokSite),
  affiliateProducts: list<AffiliateProduct>().default([]),
})

/** Where the last good state is, for when its file is damaged. */
const copyOf = (file: string) => `${file}.copy`

/** What the last run kept. A damaged file is put aside. Without a good one, everyone signs in anew. */
export async function readState(
  file: string,
  { read, write }: ServiceOptions['kept'],
): Promise<ServiceState> {
  for (const place of [file, copyOf(file)]) {
    const kept = await read(place)
    const state = kept === null ? null : stateOf(kept)
    if (state) return state
    if (kept !== null) await write(`${place}.damaged`, kept)
  }
  return emptyState()
}

function stateOf(kept: string): ServiceState | null {
  const { data: state } = form.safeParse(parseJsonOrNull(kept))
  if (!state) return null
  // An earlier version may not have known all that belongs to an account.
  const accounts = state.accounts.map((account) => ({ ...newAccount(''), ...account }))
  return { ...state, accounts }
}

/** Nobody waits for the copy, nor fails with it. */
export async function writeState(file: string, state: string, { write }: ServiceOptions['kept']) {
  await write(file, state)
  write(copyOf(file), state).catch(() => {})
}
