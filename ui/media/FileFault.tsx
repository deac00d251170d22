/*
 * Shows a short name of the fault, with the longer explanation in a tooltip that opens without
 * delay.
 */
import { useTranslation } from 'react-i18next'
import { Tooltip, TooltipPopup, TooltipTrigger } from '../kit/overlays/Tooltip'
import { useFileProblemText } from './fileProblems'
import type { VideoFault } from './videoFiles'

/** Why a file can't be used, and that this may pass. */
export function FileFault({ fault, name }: { fault: VideoFault; name: string }) {
  const { t } = useTranslation()
  // The key is built from the fault, so a new `VideoFault` needs a text under
  // `exportWorkflow.fault`. Where `problemText` has nothing for it, the tooltip falls back to the
  // general hint.
  const text = t(`exportWorkflow.fault.${fault}`)
  const problemText = useFileProblemText()
  return (
    <Tooltip>
      <TooltipTrigger
        delay={0}
        aria-label={`${text}: ${name}`}
        className="focus-ring max-w-full cursor-help justify-self-start rounded-xs text-start text-warning-foreground text-xs underline decoration-dotted underline-offset-4"
      >
        {text}
      </TooltipTrigger>
      <TooltipPopup className="max-w-72">
        {problemText(fault) ?? t('mediaPool.unreadableHint')}
      </TooltipPopup>
    </Tooltip>
  )
}
