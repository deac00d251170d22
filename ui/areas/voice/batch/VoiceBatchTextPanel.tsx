/*
 * Lays out one section of boxes for each entry of VOICE_SECTIONS, in that order, within a single
 * scrolling area. The note about the limit stands outside that area, so it stays in sight while
 * the boxes scroll. The limit counts the boxes of the sections together, not per section.
 */
import { useTranslation } from 'react-i18next'
import { CANVAS_COLUMN } from '../../../kit/canvas/markers'
import { NodeCard } from '../../../kit/canvas/nodeParts'
import { MAX_BATCH_BOXES } from '../work/voiceBatch'
import { useVoiceFlow } from '../work/voiceFlow'
import { VOICE_SECTIONS } from '../work/voiceJob'
import { VoiceBatchSection } from './VoiceBatchSection'

/** The scripts of all sections. */
export function VoiceBatchTextPanel() {
  const { t } = useTranslation()
  return (
    <NodeCard className={CANVAS_COLUMN}>
      <div className="nowheel grid min-h-0 grow content-start gap-4 overflow-y-auto overscroll-contain p-4">
        {VOICE_SECTIONS.map((section) => (
          <VoiceBatchSection key={section} section={section} />
        ))}
      </div>
      {useVoiceFlow().state.batch.isFull && (
        <p className="border-t px-4 py-2.5 text-muted-foreground text-xs">
          {t('voiceBatch.limit', { num: MAX_BATCH_BOXES })}
        </p>
      )}
    </NodeCard>
  )
}
