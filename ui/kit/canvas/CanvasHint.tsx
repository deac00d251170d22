import { useAtom } from '@xstate/store-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../controls/Button'
import { canvasGuideSeen, markCanvasGuideSeen } from './canvasGuideSeen'

/** How to look around, in one sentence, until the user has done so. */
export function CanvasHint() {
  const { t } = useTranslation()
  if (useAtom(canvasGuideSeen)) return null
  return (
    <div
      role="note"
      className="flex items-center gap-3 rounded-lg border bg-popover py-1 ps-3 pe-1 text-sm shadow-sm"
    >
      {t('workflow.canvasGuide.short')}
      <Button size="xs" variant="outline" onClick={markCanvasGuideSeen}>
        {t('workflow.canvasGuide.ok')}
      </Button>
    </div>
  )
}
