import { Info } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Alert, AlertDescription } from '../../../kit/content/Alert'

/** Says that what the user will hear only takes the place of real voices. */
export function StandInNotice({ standIn }: { standIn: boolean | undefined }) {
  const { t } = useTranslation()
  if (!standIn) return null
  return (
    <Alert variant="info" role="note" className="mt-3">
      <Info aria-hidden />
      <AlertDescription className="text-foreground">{t('voiceWorkflow.standIn')}</AlertDescription>
    </Alert>
  )
}
