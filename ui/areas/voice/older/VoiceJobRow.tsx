/*
 * Draws one voice as a table row with its player, content, length, status and actions. Whether the
 * voice has a file on this computer decides what can be done with it: playing and revealing need a
 * localPath, deleting doesn't. The row changes nothing itself and leaves the deletion to its
 * owner.
 */
import { FolderOpen, Play, Trash2 } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { TableCell, TableRow } from '../../../kit/content/Table'
import { Button } from '../../../kit/controls/Button'
import { IconAction } from '../../../kit/controls/IconAction'
import { AudioPlayButton } from '../../../media/AudioPlayButton'
import { useFileProblemText } from '../../../media/fileProblems'
import { useReveal } from '../../../media/useReveal'
import { VoiceJobKind } from '../jobs/VoiceJobKind'
import { VoiceJobStatusBadge } from '../jobs/VoiceJobStatusBadge'
import type { VoiceJob } from '../work/voiceJob'

/**
 * The row has five cells in a fixed order, which must match the header of VoiceJobsTable and the
 * colSpan of its empty row.
 */
interface VoiceJobRowProps {
  job: VoiceJob
  /** Tells it from the others in the list. */
  name: string
  /**
   * Only a request: VoiceJobsTable answers it with a dialog, and the voice goes after the user
   * confirms there.
   */
  onDelete(): void
}

/** One voice of the project, as a row of a table. */
export function VoiceJobRow({ job, name, onDelete }: VoiceJobRowProps) {
  const { t } = useTranslation()
  const reveal = useReveal()
  // Without a localPath a disabled play button fills the first cell, still labelled with the name.
  // The length is tested with "> 0" because a bare 0 would be printed by React; this way the cell
  // stays empty.
  const { localPath, text, charCount, downloadProblem } = job
  // The hook returns a function, which is then applied to the problem of this job. The hook itself
  // so runs on each render, even for a job without a problem.
  const problem = useFileProblemText()(downloadProblem)
  return (
    <TableRow>
      <TableCell className="w-px">
        {localPath ? (
          <AudioPlayButton path={localPath} name={name} size="icon" />
        ) : (
          <Button
            variant="secondary"
            size="icon"
            disabled
            aria-label={`${t('voice.jobs.play')}: ${name}`}
          >
            <Play />
          </Button>
        )}
      </TableCell>
      <TableCell className="whitespace-normal leading-normal">
        <VoiceJobKind job={job} />
        {text && (
          <p title={text} className="wrap-anywhere mt-1 line-clamp-2 text-muted-foreground text-xs">
            {text}
          </p>
        )}
      </TableCell>
      <TableCell className="tabular-nums">
        {charCount > 0 && t('voice.jobs.charCount', { count: charCount })}
      </TableCell>
      <TableCell>
        <VoiceJobStatusBadge job={job} />
        {problem && (
          <p className="mt-1 w-max max-w-56 whitespace-normal text-warning-foreground text-xs">
            {problem}
          </p>
        )}
      </TableCell>
      <TableCell className="text-end">
        {localPath && (
          <IconAction label={t('voice.jobs.reveal')} name={name} onClick={() => reveal(localPath)}>
            <FolderOpen />
          </IconAction>
        )}
        <IconAction label={t('voice.jobs.delete')} name={name} onClick={onDelete}>
          <Trash2 />
        </IconAction>
      </TableCell>
    </TableRow>
  )
}
