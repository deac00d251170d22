/*
 * Offers the finished voices of a batch to the pools of the video workflow. The button counts the
 * ready paths of all sections for its text and its disabled state, and on a click hands them over
 * by section, together with the earlier files of the summary.
 */
import { ArrowRight } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'
import { useNextStep } from '../../../project/nextStep/useNextStep'
import type { VoiceBatchSummary } from '../work/voiceBatch'

/**
 * Adds up the sections: two paths for open, three for body and none for end give 5.
 */
export const readyVoiceCount = ({ readyPaths }: VoiceBatchSummary): number =>
  Object.values(readyPaths).flat().length

interface SendToPoolsButtonProps {
  summary: VoiceBatchSummary
  className?: string
}

/** Puts each finished voice where the videos of its section take their sound from. */
export function SendToPoolsButton({ summary, className }: SendToPoolsButtonProps) {
  const { t } = useTranslation()
  const { sendToPools } = useNextStep()
  // While voices are pending or running the button is only outlined, but it can be pressed as soon
  // as one voice is ready.
  const { readyPaths, earlierFiles, pending, running, saving } = summary
  const ready = readyVoiceCount(summary)
  return (
    <Button
      variant={pending.length === 0 && running === 0 ? 'default' : 'outline'}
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
