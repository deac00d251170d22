import { z } from 'zod'
import type { AffiliateProduct } from '../common/affiliate'
import { list, record, text } from '../common/checks'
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

/** What the last run kept. A damaged file is put aside, and everyone signs in anew. */
export async function readState(
  file: string,
  { read, write }: ServiceOptions['kept'],
): Promise<ServiceState> {
  const kept = await read(file)
  if (kept === null) return emptyState()
  try {
    const state = form.parse(JSON.parse(kept))
    // An earlier version may not have known all that belongs to an account.
    const accounts = state.accounts.map((account) => ({ ...newAccount(''), ...account }))
    return { ...state, accounts }
  } catch {
    await write(`${file}.damaged`, kept)
    return emptyState()
  }
}
