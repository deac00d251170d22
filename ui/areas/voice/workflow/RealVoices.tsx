/*
 * Shows either an offer of the voice model or, once it is ready, its credit with a line on how
 * close the voice comes to what was asked for. All of it depends on standIn in the flow state;
 * without that the model is not even queried.
 */
import { useTranslation } from 'react-i18next'
import { ModelCredit } from '../../../media/ModelCredit'
import { ModelOffer } from '../../../media/ModelOffer'
import { usePublicModel } from '../../../media/publicModels'
import { useVoiceFlow } from '../work/voiceFlow'
import { genModeOf } from '../work/voiceSettings'

/** Offers real voices where this computer reads the texts itself, and tells whose voices they are. */
export function RealVoices() {
  return useVoiceFlow().state.standIn ? <VoiceModel /> : null
}

/**
 * Keyed by what genModeOf returns; null leaves the line out, as for a template.
 */
const LIKENESS = {
  design: 'voiceWorkflow.likeDescription',
  mine: 'voiceWorkflow.likeRecording',
  template: null,
} as const

function VoiceModel() {
  const { t } = useTranslation()
  const { settings } = useVoiceFlow().state
  const model = usePublicModel('voices')
  // A model whose state isn't known yet also ends up here, as does a ready one whose share is not
  // null.
  if (model?.status !== 'ready' || model.share !== null) {
    return (
      <div className="mt-3 empty:hidden">
        <ModelOffer
          model="voices"
          action={t('voiceWorkflow.getVoices')}
          unusable={t('voiceWorkflow.standIn')}
        >
          {t('voiceWorkflow.realVoices')}
        </ModelOffer>
      </div>
    )
  }
  const likeness = LIKENESS[genModeOf(settings)]
  return (
    <div className="mt-3 grid gap-1 text-muted-foreground text-xs">
      {likeness && <p>{t(likeness)}</p>}
      <ModelCredit model="voices" />
    </div>
  )
}
