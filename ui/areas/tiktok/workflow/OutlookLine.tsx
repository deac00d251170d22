import { useTranslation } from 'react-i18next'
import { useOutlook } from '../work/tiktokWork'
import { useActiveDraft } from './useActiveDraft'
import { useWhenText } from './useWhenText'

/** Says when the videos of the chosen account will appear, among those that it has posted or planned. */
export function OutlookLine() {
  const { t } = useTranslation()
  const { profileId } = useActiveDraft()
  const outlook = useOutlook()[profileId]
  const when = useWhenText()
  const text = outlook && when(outlook)
  if (!text) return null
  const { behind } = outlook
  return (
    <p role="status" className="text-end text-muted-foreground text-xs tabular-nums">
      {text}
      {behind > 0 && `, ${t('tiktok.uploader.outlook.behind', { count: behind })}`}.
    </p>
  )
}
