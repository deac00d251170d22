/*
 * Renders one row of the video list: thumbnail, name, a line of facts or the reason for a fault,
 * and the buttons to edit and remove. The card keeps no state of its own; it hands the video's
 * path to the callbacks and shows whatever video it is given next.
 */
import { Trash2 } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { hasKeptPart, outputSize } from '../../../../common/sceneEdits'
import { FileName } from '../../../kit/content/FileName'
import { Button } from '../../../kit/controls/Button'
import { baseName } from '../../../kit/format'
import { Tooltip, TooltipPopup, TooltipTrigger } from '../../../kit/overlays/Tooltip'
import { useFileProblemText } from '../../../media/fileProblems'
import { LazyThumbnail } from '../../../media/LazyThumbnail'
import { formatTimecode } from '../../../timeline/times'
import { isEdited } from '../sceneList'
import type { SceneVideo } from '../sceneVideo'

/**
 * `busy` blocks removal alone; both ways into the editor stay open.
 */
interface SceneVideoCardProps {
  video: SceneVideo
  busy: boolean
  onEdit(path: string): void
  onRemove(path: string): void
}

/** One video of the list: what it is, and what will become of it. */
export function SceneVideoCard({ video, busy, onEdit, onRemove }: SceneVideoCardProps) {
  const { t } = useTranslation()
  // The fault is also the key of the thumbnail. When a fault comes, goes or changes, React mounts
  // a new thumbnail, so one that failed to load isn't kept for a file that can be read again.
  const { path, fault } = video
  const name = baseName(path)
  return (
    <li data-path={path} className="flex items-center gap-3 rounded-lg p-1 hover:bg-accent/50">
      <button
        type="button"
        aria-label={`${t('editWorkflow.cardEdit')}: ${name}`}
        onClick={() => onEdit(path)}
        className="focus-ring relative size-12 shrink-0 overflow-hidden rounded-lg bg-muted"
      >
        <LazyThumbnail key={fault} path={path} />
      </button>
      <div className="grid min-w-0 grow gap-0.5">
        <FileName className="font-medium text-sm">{name}</FileName>
        {fault ? <Fault fault={fault} /> : <Prospect video={video} />}
      </div>
      <div className="flex shrink-0 items-center">
        <Button variant="outline" size="sm" className="sm:h-7" onClick={() => onEdit(path)}>
          {t('editWorkflow.cardEdit')}
        </Button>
        <Button
          variant="ghost"
          size="icon-sm"
          className="text-muted-foreground hover:text-destructive-foreground"
          aria-label={`${t('sceneDetector.removeVideo')}: ${name}`}
          title={t('sceneDetector.removeVideo')}
          disabled={busy}
          onClick={() => onRemove(path)}
        >
          <Trash2 />
        </Button>
      </div>
    </li>
  )
}

/**
 * The colour is missing here on purpose of use: whoever takes this class list adds a `before:bg-`
 * class, or the dot can't be seen. The margin is on the inline end, so it also fits text that runs
 * from right to left.
 */
const DOT = 'before:inline-block before:size-1.5 before:rounded-full before:me-1.5 before:mb-0.5'

/** How long and how large, and whether it was edited. */
function Prospect({ video }: { video: SceneVideo }) {
  const { t } = useTranslation()
  const { durationSecs, width, height, edits } = video
  // The size is the one after the edits, not that of the file. Until both measures are known there
  // is none to show.
  const size = width && height ? outputSize(edits, width, height) : null
  // Facts that are not known yet become false or null and are filtered out, so no separator is
  // left hanging. The explicit check for undefined keeps a duration of 0 in the line.
  const facts = [
    durationSecs !== undefined && formatTimecode(durationSecs),
    size && `${size.width}x${size.height}`,
  ].filter(Boolean)
  // That nothing is kept is told before anything else. Such a video may well count as edited, but
  // the user has to know that it yields no clip.
  return (
    <p className="flex gap-2 whitespace-nowrap text-muted-foreground text-xs tabular-nums">
      {facts.length > 0 && <span>{facts.join(' · ')}</span>}
      {!hasKeptPart(video) ? (
        <span className="truncate text-destructive-foreground">
          {t('editWorkflow.nothingKept')}
        </span>
      ) : isEdited(video) ? (
        <span className={`text-foreground before:bg-success ${DOT}`}>
          {t('editWorkflow.cardEdited')}
        </span>
      ) : (
        <span>{t('editWorkflow.noEdits')}</span>
      )}
    </p>
  )
}

/** Why it can't be used, and that this may pass. */
function Fault({ fault }: { fault: NonNullable<SceneVideo['fault']> }) {
  const { t } = useTranslation()
  // Some faults have no text of their own; the tooltip then falls back to the general hint for
  // unreadable files.
  const problemText = useFileProblemText()
  return (
    <Tooltip>
      <TooltipTrigger
        delay={0}
        className="focus-ring cursor-help justify-self-start truncate rounded-xs text-start text-warning-foreground text-xs underline decoration-dotted underline-offset-4"
      >
        {t(`sceneWorkflow.fault.${fault}`)}
      </TooltipTrigger>
      <TooltipPopup className="max-w-72">
        {problemText(fault) ?? t('mediaPool.unreadableHint')}
      </TooltipPopup>
    </Tooltip>
  )
}
