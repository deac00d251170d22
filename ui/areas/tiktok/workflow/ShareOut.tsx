import { useTranslation } from 'react-i18next'
import { focusNode } from '../../../kit/canvas/useLeadToStep'
import { useTikTokWork } from '../work/tiktokWork'
import { useActiveDraft } from './useActiveDraft'

/** Videos that come from other tools, or before there were several accounts, are all for the chosen one. */
export function ShareOut() {
  const { t } = useTranslation()
  const { profiles, drafts, actions } = useTikTokWork()
  const { profileId, videos } = useActiveDraft()
  const hasOthers = profiles.some(({ id }) => id !== profileId && drafts[id]?.videos.length)
  if (profiles.length < 2 || videos.length < 2 || hasOthers) return null
  return (
    <p>
      <button
        type="button"
        className="focus-ring rounded-sm text-xs underline underline-offset-2"
        onClick={() => {
          actions.shareOut(profileId)
          focusNode('videos')
        }}
      >
        {t('tiktok.uploader.shareOut')}
      </button>
    </p>
  )
}
