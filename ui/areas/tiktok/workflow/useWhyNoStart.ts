/*
 * Picks the one reason to show for a blocked start and names the account it comes from, if one
 * with videos has that issue.
 */
import { useTranslation } from 'react-i18next'
import { profileDisplayName } from '../work/tiktokProfiles'
import { useTikTokWork } from '../work/tiktokWork'

/** Says why nothing can be posted, and whether the form or the empty list says so anyway. */
export function useWhyNoStart() {
  const { t } = useTranslation()
  const { profiles, activeProfileId, drafts, tabIssues, blocker, busy } = useTikTokWork()
  if (!blocker || (busy && blocker === 'noVideos')) return null
  const filled = Object.values(drafts).filter(({ videos }) => videos.length > 0)
  const isAllLeftOut = blocker === 'noVideos' && filled.some(({ isLeftOut }) => isLeftOut)
  // The first in the order of the profiles, if several share the issue. Accounts without videos
  // are passed over.
  const affected = profiles.find(
    ({ id }) => tabIssues[id] === blocker && (drafts[id]?.videos.length ?? 0) > 0,
  )
  const reason = t(
    isAllLeftOut ? 'tiktok.uploader.outlook.none' : `tiktok.uploader.disabled.${blocker}`,
  )
  // If account b causes the block while a is open, `isSeen` is false, as the form shows a. With no
  // account affected, it is true only if no draft has videos.
  return {
    text: affected ? `${profileDisplayName(affected)}: ${reason}` : reason,
    isSeen: affected ? affected.id === activeProfileId : filled.length === 0,
  }
}
