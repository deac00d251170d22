import { useAtom } from '@xstate/store-react'
import { useTranslation } from 'react-i18next'
import { cn } from '../cn'
import { Button } from '../controls/Button'
import { canvasGuideSeen, markCanvasGuideSeen } from './canvasGuideSeen'
import { CANVAS_CONTROL } from './markers'

/** How to look around, in one sentence, until the user has done so. */
export function CanvasHint({ className }: { className?: string }) {
  const { t } = useTranslation()
  // The canvas waits for the size of each node.
  if (useAtom(canvasGuideSeen)) return <span className="block size-px" />
  return (
    <div
      role="note"
      className={cn(
        'grid w-60 gap-2 rounded-xl border bg-popover p-3 text-sm shadow-sm',
        CANVAS_CONTROL,
        className,
      )}
    >
      {t('workflow.canvasGuide.short')}
      <Button
        size="xs"
        variant="outline"
        className="justify-self-end"
        onClick={markCanvasGuideSeen}
      >
        {t('workflow.canvasGuide.ok')}
      </Button>
    </div>
  )
}
