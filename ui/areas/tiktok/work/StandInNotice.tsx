import { Info } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertDescription } from '../../../kit/content/Alert'
import type { TikTokRuntimeState } from './tiktokRuntime'

/** Says that posts only go to what stands in for TikTok: nobody may believe that their shop has them. */
export function StandInNotice({ runtime }: { runtime: TikTokRuntimeState }) {
  const { t } = useTranslation()
  if (runtime.kind !== 'ready' || !runtime.status.standIn) return null
  return (
    <Alert variant="info" role="note">
      <Info aria-hidden />
      <AlertDescription className="text-foreground">{t('tiktok.standIn')}</AlertDescription>
    </Alert>
  )
}
