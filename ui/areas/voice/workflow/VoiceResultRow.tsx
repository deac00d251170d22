/*
 * Draws one row of the results list: play button, kind, size or status, text, any download
 * problem, and the buttons to keep, reveal and delete. Whether the job has a localPath decides
 * most of it, since only a file on this computer can be played or revealed. The row holds no state
 * of its own; keeping and deleting are handed to the parent through callbacks.
 */
import {
  BookmarkCheck,
  BookmarkPlus,
  FolderOpen,
  type LucideIcon,
  Play,
  Trash2,
} from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { CutText } from '../../../kit/content/CutText'
import { Button, type ButtonProps } from '../../../kit/controls/Button'
import { AudioPlayButton } from '../../../media/AudioPlayButton'
import { useFileProblemText } from '../../../media/fileProblems'
import { useReveal } from '../../../media/useReveal'
import { VoiceJobKind } from '../jobs/VoiceJobKind'
import { VoiceJobStatusBadge } from '../jobs/VoiceJobStatusBadge'
import type { VoiceJob } from '../work/voiceJob'

/**
 * Without keep the row has no bookmark button; with isKept the button stays visible but is
 * disabled, so a voice isn't kept twice from here.
 */
interface VoiceResultRowProps {
  job: VoiceJob
  /** Tells it from the others in the list. */
  name: string
  /** Only a voice that was just designed can be kept. */
  keep?: { isKept: boolean; onKeep(): void }
  /**
   * Only reports the wish. The list asks for confirmation before anything is deleted.
   */
  onDelete(): void
}

/** One voice of the project: its sound, its text, and what can be done with it. */
export function VoiceResultRow({ job, name, keep, onDelete }: VoiceResultRowProps) {
  const { t } = useTranslation()
  const reveal = useReveal()
  // Without a localPath the play button is a disabled look-alike of the same size, so the row
  // keeps its layout when the file arrives, and the status badge stands where the character count
  // will be. A charCount of 0 shows no number.
  const { localPath, text, charCount, downloadProblem } = job
  const problem = useFileProblemText()(downloadProblem)
  return (
    <li className="flex items-center gap-2 rounded-lg border p-1.5">
      {localPath ? (
        <AudioPlayButton path={localPath} size="icon-lg" className="rounded-full" name={name} />
      ) : (
        <Button
          variant="secondary"
          size="icon-lg"
          className="rounded-full"
          disabled
          aria-label={`${t('voice.jobs.play')}: ${name}`}
        >
          <Play />
        </Button>
      )}
      <div className="grid min-w-0 grow">
        <span className="flex items-center gap-2">
          <VoiceJobKind job={job} />
          {localPath ? (
            <span className="text-muted-foreground text-xs tabular-nums">
              {charCount > 0 && t('voice.jobs.charCount', { count: charCount })}
            </span>
          ) : (
            <VoiceJobStatusBadge job={job} />
          )}
        </span>
        {text && <CutText className="text-muted-foreground text-xs">{text}</CutText>}
        {problem && <span className="text-warning-foreground text-xs">{problem}</span>}
      </div>
      <div className="flex shrink-0">
        {keep && (
          <RowButton
            name={name}
            icon={keep.isKept ? BookmarkCheck : BookmarkPlus}
            label={t(keep.isKept ? 'voice.saveVoice.kept' : 'voice.saveVoice.keep')}
            disabled={keep.isKept}
            onClick={keep.onKeep}
          />
        )}
        {localPath && (
          <RowButton
            name={name}
            icon={FolderOpen}
            label={t('voice.jobs.reveal')}
            onClick={() => reveal(localPath)}
          />
        )}
        <RowButton name={name} icon={Trash2} label={t('voice.jobs.delete')} onClick={onDelete} />
      </div>
    </li>
  )
}

/**
 * Takes the other button props too, so disabled and onClick pass straight through to Button.
 */
interface RowButtonProps extends ButtonProps {
  icon: LucideIcon
  label: string
  /** Of the voice. */
  name: string
}

/**
 * The name is joined to the label for screen readers, as the same icons are repeated in each row,
 * while the tooltip shows the label alone. The remaining props are spread last, so a caller may
 * override the variant, size or class set here.
 */
const RowButton = ({ icon: Icon, label, name, ...props }: RowButtonProps) => (
  <Button
    variant="ghost"
    size="icon-sm"
    className="text-muted-foreground"
    aria-label={`${label}: ${name}`}
    title={label}
    {...props}
  >
    <Icon />
  </Button>
)
