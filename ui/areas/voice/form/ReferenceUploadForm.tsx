/*
 * Lets the user add a voice of their own from a recording: its language, the file, the words
 * spoken in it, and a tick that confirms those words. What is shown comes from the voice flow, and
 * edits go back through its actions, so the form keeps no copy of its own. The words can be edited
 * only once the file has been probed. While `knowsWords` is false, a speech model is offered as
 * well, and its arrival starts another listening.
 */
import { ArrowLeft } from 'lucide-react'
import { useEffect, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { LONGEST_REF_TEXT } from '../../../../common/voice'
import { inBackground } from '../../../client/logging'
import { cn } from '../../../kit/cn'
import { Button } from '../../../kit/controls/Button'
import { Checkbox } from '../../../kit/controls/Checkbox'
import { Label } from '../../../kit/controls/Label'
import { Textarea } from '../../../kit/controls/Textarea'
import { ModelOffer } from '../../../media/ModelOffer'
import { awaitPublicModel } from '../../../media/publicModels'
import type { ReferenceProbe } from '../work/recording/referenceClip'
import { useVoiceFlow } from '../work/voiceFlow'
import { RefClipAnalysisStatus } from './RefClipAnalysisStatus'
import { ReferenceFileCard } from './ReferenceFileCard'
import { RefLanguagePicker } from './RefLanguagePicker'
import { refTextPace } from './refTextPace'

/**
 * Null stands for a text that fits its clip, for which no warning is drawn.
 */
const PACE_KEYS = {
  ok: null,
  long: 'voice.clone.refTextLongerThanClip',
  short: 'voice.clone.refTextShorterThanClip',
} as const

/** Takes a recording of a voice, and what is said in it. */
export function ReferenceUploadForm() {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  const { recording, settings, isLocked, knowsWords } = state
  // A failed probe hides the words, the tick and the offer, while language and file card stay. The
  // tick also needs a text of more than white space, as there is nothing to confirm before that.
  return (
    <div className="grid gap-3">
      <Button
        variant="ghost"
        size="sm"
        className="-ms-2 justify-self-start"
        disabled={isLocked}
        onClick={() => actions.handleVoiceChoice({ sourceType: 'user' })}
      >
        <ArrowLeft />
        {t('voice.clone.backToList')}
      </Button>
      <RefLanguagePicker />
      <ReferenceFileCard />
      {recording && recording.probe.status !== 'error' && (
        <>
          <RefTextField probe={recording.probe} />
          {settings.cloneSource.refText.trim() !== '' && (
            <Label className="items-start leading-5 sm:leading-5">
              <Checkbox
                className="mt-0.5"
                checked={recording.isConfirmed}
                disabled={isLocked}
                onCheckedChange={actions.handleConfirmChange}
              />
              {t('voice.clone.confirmTranscript')}
            </Label>
          )}
          {!knowsWords && <WordsOffer />}
        </>
      )}
    </div>
  )
}

/**
 * Gets the probe from its parent, which has already ruled out a failed one; the rest comes from
 * the flow.
 */
function RefTextField({ probe }: { probe: ReferenceProbe }) {
  const { t } = useTranslation()
  // Also the stem of the hint's id. The field refers to that hint only when it is drawn, or the
  // reference would point at nothing.
  const id = useId()
  const { state, actions } = useVoiceFlow()
  // Spread into every edit, so that the other fields of the source go along with the new text.
  const { cloneSource } = state.settings
  const text = cloneSource.refText
  // A text that is too long is kept whole and marked, not cut; one of exactly the longest length
  // still passes.
  const isTooLong = text.length > LONGEST_REF_TEXT
  // The pace needs the length of the clip, which is known only after a probe that went well.
  const paceKey =
    probe.status === 'ok' ? PACE_KEYS[refTextPace(text, probe.info.durationSeconds)] : null
  return (
    <div className="grid gap-2">
      <div className="flex flex-wrap items-center justify-between gap-x-4 gap-y-1">
        <Label htmlFor={id}>
          {t('voice.clone.refText')}
          <span className="font-normal text-muted-foreground">({t('voice.optional')})</span>
        </Label>
        <RefClipAnalysisStatus />
      </div>
      {state.knowsWords && (
        <p id={`${id}-hint`} className="text-muted-foreground text-xs">
          {t('voice.clone.refTextDescription')}
        </p>
      )}
      <Textarea
        id={id}
        className="nowheel"
        value={text}
        placeholder={t('voice.clone.refTextPlaceholder')}
        disabled={state.isLocked || probe.status === 'probing'}
        aria-invalid={isTooLong}
        aria-describedby={state.knowsWords ? `${id}-hint` : undefined}
        onChange={({ currentTarget }) =>
          actions.handleSettingsChange({
            cloneSource: { ...cloneSource, refText: currentTarget.value },
          })
        }
      />
      <div className="flex flex-wrap justify-between gap-x-4 text-xs">
        <span className={cn('tabular-nums', !isTooLong && 'text-muted-foreground')}>
          {text.length} / {t('voice.charCount', { count: LONGEST_REF_TEXT })}
        </span>
        {isTooLong && (
          <span role="alert" className="text-destructive-foreground">
            {t('voice.clone.refTextTooLong')}
          </span>
        )}
      </div>
      {paceKey && <p className="text-warning-foreground text-xs">{t(paceKey)}</p>}
    </div>
  )
}

function WordsOffer() {
  const { t } = useTranslation()
  const { state, actions } = useVoiceFlow()
  const { handleListenAgain } = actions
  // Vietnamese has its own model; every other language value takes the English one.
  const model = state.refLanguage === 'vi' ? 'speechVi' : 'speechEn'
  // Nothing happens when the answer is false, and the offer stays as it is. A change of language
  // that changes the model starts a new wait.
  useEffect(() => {
    // It may have been asked for on another screen, as for subtitles.
    inBackground(awaitPublicModel(model).then((isReady) => isReady && handleListenAgain()))
  }, [model, handleListenAgain])
  return (
    <ModelOffer
      model={model}
      action={t('speech.getWords')}
      unusable={t('voice.clone.refTextByHand')}
      onReady={handleListenAgain}
    >
      {t('speech.forRecording')}
    </ModelOffer>
  )
}
