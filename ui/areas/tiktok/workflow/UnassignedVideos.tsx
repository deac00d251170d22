/*
 * Offers to hand videos without an account either to the active account or, where there are
 * several, to be shared out.
 */
import { useTranslation } from 'react-i18next'
import { focusNode } from '../../../kit/canvas/useLeadToStep'
import { Button } from '../../../kit/controls/Button'
import { profileDisplayName } from '../work/tiktokProfiles'
import { useTikTokWork } from '../work/tiktokWork'
import { useActiveDraft } from './useActiveDraft'

/** Videos came before there was an account, or come back from one that was removed: the user says who gets them. */
export function UnassignedVideos() {
  const { t } = useTranslation()
  const { unassigned, profiles, blocker, actions } = useTikTokWork()
  const { profileId } = useActiveDraft()
  // The active id may match no profile, for example while there is none. Then nobody could receive
  // the videos, and nothing is shown.
  const active = profiles.find(({ id }) => id === profileId)
  if (unassigned === 0 || !active) return null
  // Gives back a click handler, so calling it while rendering assigns nothing yet. Without an id
  // the videos are shared out; with one they go to that account.
  const assign = (to?: string) => () => {
    actions.assign(to)
    focusNode('videos')
  }
  // Sharing stands out as the main button while missing videos are what blocks the post.
  return (
    <div role="status" className="grid gap-2">
      <p>{t('tiktok.uploader.unassigned.title', { count: unassigned })}</p>
      <div className="flex flex-wrap gap-2">
        {profiles.length > 1 && (
          <Button
            size="sm"
            variant={blocker === 'noVideos' ? 'default' : 'outline'}
            onClick={assign()}
          >
            {t('tiktok.uploader.unassigned.share')}
          </Button>
        )}
        <Button size="sm" variant="outline" onClick={assign(profileId)}>
          {t('tiktok.uploader.unassigned.toOne', { name: profileDisplayName(active) })}
        </Button>
      </div>
    </div>
  )
}
