import { ArrowLeft } from 'lucide-react'
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { LONGEST_REF_TEXT } from '../../../../common/voice'
import { cn } from '../../../kit/cn'
import { Button } from '../../../kit/controls/Button'
import { Checkbox } from '../../../kit/controls/Checkbox'
import { Label } from '../../../kit/controls/Label'
import { Textarea } from '../../../kit/controls/Textarea'
import type { RefClipState, ReferenceProbe } from '../work/recording/referenceClip'
import type { VoiceSource } from '../work/voiceSource'
import { RefClipAnalysisStatus } from './RefClipAnalysisStatus'
import { ReferenceFileCard } from './ReferenceFileCard'
import { RefLanguagePicker } from './RefLanguagePicker'
import { refTextPace } from './refTextPace'

const PACE_KEYS = {
  ok: null,
  long: 'voice.clone.refTextLongerThanClip',
  short: 'voice.clone.refTextShorterThanClip',
} as const

interface ReferenceUploadFormProps {
  value: VoiceSource
  probe: ReferenceProbe | null
  refClip: RefClipState
  disabled: boolean
  /** The user has said that the text is what the recording says. */
  confirmed: boolean
  onChange(value: VoiceSource): void
  onPickAudio(path?: string): void
  onConfirmChange(confirmed: boolean): void
  onBack(): void
}

/** Takes a recording of a voice, and what is said in it. */
export function ReferenceUploadForm(props: ReferenceUploadFormProps) {
  const { value, probe, refClip, disabled, confirmed, onChange } = props
  const { t } = useTranslation()
  const isUsable = probe !== null && probe.status !== 'error'
  return (
    <div className="grid gap-3">
      <Button
        variant="ghost"
        size="sm"
        className="-ms-2 justify-self-start"
        disabled={disabled}
        onClick={props.onBack}
      >
        <ArrowLeft />
        {t('voice.clone.backToList')}
      </Button>
      <RefLanguagePicker
        language={refClip.language}
        disabled={disabled}
        onChange={refClip.onLanguageChange}
      />
      <ReferenceFileCard disabled={disabled} probe={probe} onPickAudio={props.onPickAudio} />
      {isUsable && (
        <>
          <RefTextField
            text={value.refText}
            seconds={probe?.status === 'ok' ? probe.info.durationSeconds : 0}
            refClip={refClip}
            disabled={disabled}
            onChange={(refText) => onChange({ ...value, refText })}
          />
          <Label className="items-start leading-5 sm:leading-5">
            <Checkbox
              className="mt-0.5"
              checked={confirmed}
              disabled={disabled}
              onCheckedChange={props.onConfirmChange}
            />
            {t('voice.clone.confirmTranscript')}
          </Label>
        </>
      )}
    </div>
  )
}

interface RefTextFieldProps {
  text: string
  /** How long the recording is; 0 while nobody knows. */
  seconds: number
  refClip: RefClipState
  disabled: boolean
  onChange(text: string): void
}

function RefTextField({ text, seconds, refClip, disabled, onChange }: RefTextFieldProps) {
  const { t } = useTranslation()
  const id = useId()
  const isTooLong = text.length > LONGEST_REF_TEXT
  const paceKey = refClip.analyzing ? null : PACE_KEYS[refTextPace(text, seconds)]
  return (
    <div className="grid gap-2">
      <div className="flex flex-wrap items-center justify-between gap-x-4 gap-y-1">
        <Label htmlFor={id}>
          {t('voice.clone.refText')}
          <span className="font-normal text-muted-foreground">({t('voice.optional')})</span>
        </Label>
        <RefClipAnalysisStatus refClip={refClip} />
      </div>
      <p id={`${id}-hint`} className="text-muted-foreground text-xs">
        {t(refClip.knowsWords ? 'voice.clone.refTextDescription' : 'voice.clone.refTextByHand')}
      </p>
      <Textarea
        id={id}
        className="nowheel"
        value={text}
        placeholder={t('voice.clone.refTextPlaceholder')}
        disabled={disabled || refClip.analyzing}
        aria-invalid={isTooLong}
        aria-describedby={`${id}-hint`}
        onChange={(event) => onChange(event.currentTarget.value)}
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
