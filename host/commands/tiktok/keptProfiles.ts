import { join } from 'node:path'
import { z } from 'zod'
import { listOf } from '../../../common/checks'
import { type TikTokProfile, tiktokProfile } from '../../../common/tiktok'
import { keptRecord } from '../../lib/keptRecord'

/** The accounts, as the page has them; null when none were ever kept. */
export function keptProfiles(appDataDir: string) {
  const file = keptRecord<{ profiles: TikTokProfile[] } | null>(
    join(appDataDir, 'tiktok-accounts.json'),
    z.object({ profiles: listOf(tiktokProfile) }),
    null,
  )
  return {
    read: async () => (await file.read())?.profiles ?? null,
    wasDamaged: file.wasDamaged,
    save: (profiles: TikTokProfile[]) => file.change(() => ({ profiles })),
  }
}
