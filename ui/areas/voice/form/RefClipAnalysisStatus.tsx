import { useTranslation } from 'react-i18next'
import { Spinner } from '../../../kit/controls/Spinner'
import type { RefClipState } from '../work/recording/referenceClip'
import { REF_LANGUAGE_KEYS } from './RefLanguagePicker'

/** Says what keeps the text of a recording waiting. */
export function RefClipAnalysisStatus({ refClip }: { refClip: RefClipState }) {
  const { t } = useTranslation()
  const { analyzing, modelProgress, language, knowsWords } = refClip
  if (!analyzing) return null
  return (
    <span role="status" className="flex items-center gap-1.5 text-muted-foreground text-xs">
      <Spinner className="size-3.5 shrink-0" />
      {modelProgress === null
        ? t(knowsWords ? 'voice.clone.transcribing' : 'voice.clone.preparingClip')
        : t('voice.clone.modelPreparing', {
            language: t(REF_LANGUAGE_KEYS[language]),
            percent: Math.round(modelProgress * 100),
          })}
    </span>
  )
}
