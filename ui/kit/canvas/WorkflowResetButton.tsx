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

/** Starts over. It stands where the user adds what it clears. */
export function WorkflowResetButton() {
  const { t } = useTranslation()
  const reset = useContext(WorkflowResetContext)
  const [confirming, setConfirming] = useState(false)
  if (!reset) return null

  const button = (
    <Button
      variant="ghost"
      size="sm"
      className={CANVAS_CONTROL}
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
