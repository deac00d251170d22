/*
 * Shows one script with its status, its cost and its voice. The row keeps no state of its own: the
 * parent works out the job, the voice and whether the box is pending, and each change goes back
 * through a callback. From these the row decides whether the script is locked and whether its
 * middle button redoes the voice or calls the redo off.
 */
import { RotateCw, Trash2, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { LONGEST_TEXT } from '../../../../common/voice'
import { Button } from '../../../kit/controls/Button'
import { Textarea } from '../../../kit/controls/Textarea'
import { AudioPlayButton } from '../../../media/AudioPlayButton'
import { VoiceJobStatusBadge } from '../jobs/VoiceJobStatusBadge'
import { useCountsCredits } from '../work/voiceFlow'
import { isActiveVoiceJob, isToFetch, type VoiceFile, type VoiceJob } from '../work/voiceJob'

interface VoiceBatchBoxRowProps {
  /** Names the box. */
  label: string
  text: string
  /** Of the latest voice that was made from the text. */
  job: VoiceJob | undefined
  /** The voice that there is. */
  voice: VoiceFile | undefined
  /** The voice is still to be made. */
  isPending: boolean
  /**
   * True while the batch is being sent; the text and all buttons that change the box are then
   * disabled.
   */
  submitting: boolean
  onTextChange(text: string): void
  onRedo(): void
  /** The voice is not to be made again. */
  onKeep(): void
  /**
   * The button for this has to stay the last child of its line, because the section looks it up
   * that way to move the focus after a removal.
   */
  onRemove(): void
}

/** One script, and below it what has become of it. */
export function VoiceBatchBoxRow(props: VoiceBatchBoxRowProps) {
  const { label, text, job, voice, isPending, submitting } = props
  const { t } = useTranslation()
  // The cost shown is one per character, without the spaces around the text: "  hello " counts as
  // 5.
  const length = text.trim().length
  const countsCredits = useCountsCredits()
  // A box can be pending and still have a voice; then there is something to go back to, and the
  // button cancels instead of redoing.
  const canKeep = isPending && voice !== undefined
  // The text, the icon and the click handler of that button all follow canKeep and have to change
  // together.
  const redo = t(canKeep ? 'common.cancel' : 'voiceBatch.redo')
  // A script cannot be edited or removed while its job is active, so the text shown stays the one
  // the job was started for.
  const isLocked = submitting || (job !== undefined && isActiveVoiceJob(job))
  return (
    <li className="grid gap-1">
      <Textarea
        rows={2}
        aria-label={label}
        value={text}
        maxLength={LONGEST_TEXT}
        placeholder={t('voice.textPlaceholder')}
        disabled={isLocked}
        onChange={(event) => props.onTextChange(event.currentTarget.value)}
      />
      <div className="flex min-h-7 items-center gap-2 text-muted-foreground text-xs">
        {job && <VoiceJobStatusBadge job={job} />}
        {isPending && (
          <span className="tabular-nums">
            {countsCredits
              ? t('voiceBatch.credits', { count: length })
              : t('voice.perCreditHint', { num: length })}
          </span>
        )}
        {voice && (
          <AudioPlayButton path={voice.localPath} name={label} variant="ghost" size="icon-sm" />
        )}
        <span className="grow" />
        {(canKeep || (job?.status === 'completed' && !isToFetch(job))) && (
          <Button
            variant="ghost"
            size="xs"
            aria-label={`${redo}: ${label}`}
            disabled={submitting}
            onClick={canKeep ? props.onKeep : props.onRedo}
          >
            {canKeep ? <X /> : <RotateCw />}
            {redo}
          </Button>
        )}
        <Button
          variant="ghost"
          size="icon-sm"
          className="text-muted-foreground hover:text-destructive-foreground"
          aria-label={`${t('voiceBatch.remove')}: ${label}`}
          title={t('voiceBatch.remove')}
          disabled={isLocked}
          onClick={props.onRemove}
        >
          <Trash2 />
        </Button>
      </div>
    </li>
  )
}
