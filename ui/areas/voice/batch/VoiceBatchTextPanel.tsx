import { useTranslation } from 'react-i18next'
import { NodeCard } from '../../../kit/canvas/nodeParts'
import { MAX_BATCH_BOXES, type VoiceBatch } from '../work/voiceBatch'
import { VOICE_SECTIONS, type VoiceJob } from '../work/voiceJobs'
import { VoiceBatchSection } from './VoiceBatchSection'

interface VoiceBatchTextPanelProps {
  batch: VoiceBatch
  jobs: VoiceJob[]
}

/** The scripts of all sections. */
export function VoiceBatchTextPanel({ batch, jobs }: VoiceBatchTextPanelProps) {
  const { t } = useTranslation()
  return (
    <NodeCard className="h-[436px]">
      <div className="nowheel grid min-h-0 grow content-start gap-4 overflow-y-auto overscroll-contain p-4">
        {VOICE_SECTIONS.map((section) => (
          <VoiceBatchSection key={section} section={section} batch={batch} jobs={jobs} />
        ))}
      </div>
      {batch.isFull && (
        <p className="border-t px-4 py-2.5 text-muted-foreground text-xs">
          {t('voiceBatch.limit', { num: MAX_BATCH_BOXES })}
        </p>
      )}
    </NodeCard>
  )
}
