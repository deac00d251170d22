/*
 * Shows progress while a recording is being probed, first for the speech model and then for the
 * clip itself.
 */
import { useTranslation } from 'react-i18next'
import { Spinner } from '../../../kit/controls/Spinner'
import { useVoiceFlow } from '../work/voiceFlow'
import { REF_LANGUAGE_KEYS } from './RefLanguagePicker'

/** Says what keeps the text of a recording waiting. */
export function RefClipAnalysisStatus() {
  const { t } = useTranslation()
  const { recording, refLanguage, knowsWords } = useVoiceFlow().state
  // Also covers the case without a recording, so the lines below can rely on one.
  if (recording?.probe.status !== 'probing') return null
  // A share of 0.42 shows as 42 percent. The message changes at exactly 1, so 0.996 still reads as
  // the model at 100 percent.
  const { modelShare } = recording
  return (
    <span role="status" className="flex items-center gap-1.5 text-muted-foreground text-xs">
      <Spinner className="size-3.5 shrink-0" />
      {modelShare === 1
        ? t(knowsWords ? 'voice.clone.transcribing' : 'voice.clone.preparingClip')
        : t('voice.clone.modelPreparing', {
            language: t(REF_LANGUAGE_KEYS[refLanguage]),
            percent: Math.round(modelShare * 100),
          })}
    </span>
  )
}
