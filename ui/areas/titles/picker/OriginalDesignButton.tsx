import { RotateCcw } from 'lucide-react'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { isChanged } from '../work/tileDesigns'
import { useTitleCardStore } from '../work/titleWork'

/** Takes back what the user has made of a template. It shows once there is any. */
export function OriginalDesignButton() {
  const { t } = useTranslation()
  const { state, actions } = useTitleCardStore()
  const { templateId, designs, tiles, saved } = state
  const canRestore = useMemo(
    () => isChanged({ designs, tiles, saved }, templateId),
    [designs, tiles, saved, templateId],
  )
  if (!canRestore) return null
  return (
    <Button variant="outline" size="sm" onClick={actions.handleOriginal}>
      <RotateCcw />
      {t('titleWorkflow.saved.original')}
    </Button>
  )
}
