import { useAtom } from '@xstate/store-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../controls/Button'
import { focusScreen } from '../focusScreen'
import { canvasGuideSeen, markCanvasGuideSeen } from './canvasGuideSeen'

/** How to look around, in one sentence, until the user has done so. */
export function CanvasHint() {
  const { t } = useTranslation()
  if (useAtom(canvasGuideSeen)) return null
  function close() {
    markCanvasGuideSeen()
    setTimeout(focusScreen) // once the button has gone
  }
  return (
    <div
      role="note"
      className="flex h-7 items-center gap-2 rounded-sm bg-background text-muted-foreground text-xs shadow-[0_0_0_6px_var(--background)]"
    >
      {t('workflow.canvasGuide.short')}
      <Button size="xs" variant="outline" onClick={close}>
        {t('workflow.canvasGuide.ok')}
      </Button>
    </div>
  )
}
