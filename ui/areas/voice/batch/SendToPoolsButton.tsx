import { ArrowRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button, type ButtonProps } from '../../../kit/controls/Button'
import { useNextStep } from '../../../project/nextStep/useNextStep'
import type { VoiceBatchSummary } from '../work/voiceBatch'

const readyVoiceCount = ({ readyPaths }: VoiceBatchSummary): number =>
  Object.values(readyPaths).flat().length

/** Whether the user has no more to make first. */
export const isSendDue = (summary: VoiceBatchSummary): boolean =>
  readyVoiceCount(summary) > 0 && summary.pending.length + summary.running === 0

interface SendToPoolsButtonProps extends Pick<ButtonProps, 'variant'> {
  summary: VoiceBatchSummary
  className?: string
}

/** Puts each finished voice where the videos of its section take their sound from. */
export function SendToPoolsButton({ summary, variant, className }: SendToPoolsButtonProps) {
  const { t } = useTranslation()
  const { sendToPools } = useNextStep()
  const { readyPaths, earlierFiles, saving } = summary
  const ready = readyVoiceCount(summary)
  return (
    <Button
      variant={variant}
      className={className}
      disabled={ready === 0}
      onClick={() =>
        sendToPools(
          { aOpen: readyPaths.open, aBody: readyPaths.body, aEnd: readyPaths.end },
          earlierFiles,
        )
      }
    >
      {ready > 0
        ? t('voiceBatch.send', { count: ready })
        : saving > 0
          ? t('voiceBatch.saving', { count: saving })
          : t('voiceBatch.sendEmpty')}
      <ArrowRight />
    </Button>
  )
}
