/*
 * Adds up what a start would post over all accounts and warns of videos without a caption. The
 * number per account comes from the outlook, the silent videos from the draft. Accounts that are
 * left out or have nothing to post do not count.
 */
import { useTranslation } from 'react-i18next'
import { hasCaption } from '../work/composeDraft'
import { profileDisplayName } from '../work/tiktokProfiles'
import { useOutlook, useTikTokWork } from '../work/tiktokWork'

/** Before a start: how many videos of all accounts it posts, and which of them say nothing. */
export function RunSize() {
  const { t } = useTranslation()
  const { profiles, drafts, dailyLimit } = useTikTokWork()
  const outlook = useOutlook()
  const started = profiles.flatMap((profile) => {
    const draft = drafts[profile.id]
    const { count = 0 } = outlook[profile.id] ?? {}
    if (!draft || draft.isLeftOut || count === 0) return []
    // Videos with a fault are passed over, so that the warning does not name an account for their
    // sake.
    const silent = draft.videos.filter((video) => !video.fault && !hasCaption(draft, video))
    return { name: profileDisplayName(profile), count, silent: silent.length }
  })
  if (started.length === 0) return null
  // Two accounts with 3 and 2 videos, of which the first has one silent, give a total of 5 and a
  // warning that names the first alone.
  const total = started.reduce((sum, { count }) => sum + count, 0)
  const which = started.flatMap(({ name, silent }) =>
    silent > 0 ? t('tiktok.uploader.ofAccount', { count: silent, name }) : [],
  )
  return (
    <p className="text-muted-foreground text-xs">
      {t('refactor.batchPreview', { count: total, limit: dailyLimit })}
      {which.length > 0 && (
        <span className="block text-warning-foreground">
          {t('tiktok.uploader.withoutCaption', { which: which.join(', ') })}
        </span>
      )}
    </p>
  )
}
