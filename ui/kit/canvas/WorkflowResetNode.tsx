import type { Node } from '@xyflow/react'
import { RotateCcw } from 'lucide-react'
import { createContext, useContext, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../controls/Button'
import { Confirmation } from '../overlays/Confirmation'
import { WhyDisabled } from '../overlays/WhyDisabled'
import { CANVAS_CONTROL } from './markers'

interface WorkflowReset {
  /** While the workflow is at work. */
  disabled: boolean
  /** Clears the workflow's inputs, settings and results; the user has agreed. */
  onReset(): void
}

/** Null while there is nothing to clear. */
export const WorkflowResetContext = createContext<WorkflowReset | null>(null)

/** At the right end of the first step's title: the start-over button. */
export const makeResetNode = (right: number, top: number): Node => ({
  id: 'reset',
  type: 'reset',
  origin: [1, 0],
  position: { x: right, y: top },
  data: {},
})

export function WorkflowResetNode() {
  const { t } = useTranslation()
  const reset = useContext(WorkflowResetContext)
  const [confirming, setConfirming] = useState(false)
  if (!reset) return <span className="block size-px" /> // the canvas waits for the size of each node

  const button = (
    <Button
      variant="outline"
      size="sm"
      className={`sm:h-8 ${CANVAS_CONTROL}`}
      disabled={reset.disabled}
      onClick={() => setConfirming(true)}
    >
      <RotateCcw />
      {t('workflowReset.button')}
    </Button>
  )
  return (
    <>
      {reset.disabled ? (
        <WhyDisabled reason={t('workflowReset.busy')}>{button}</WhyDisabled>
      ) : (
        button
      )}
      <Confirmation
        open={confirming}
        onOpenChange={setConfirming}
        title={t('workflowReset.title')}
        description={t('workflowReset.description')}
        cancel={t('workflowReset.cancel')}
      >
        <Button
          variant="destructive"
          disabled={reset.disabled}
          onClick={() => {
            setConfirming(false)
            reset.onReset()
          }}
        >
          {t('workflowReset.confirm')}
        </Button>
      </Confirmation>
    </>
  )
}
