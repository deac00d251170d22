/*
 * Shows one source video as a row with its preview, name, status and length, and a button to
 * remove it. What to do on preview and removal is left to the parent. `Status` reads the store
 * itself and works out one state for the video from its fault, the running detections, the export
 * and its cuts, in that order.
 */
import { Check, Trash2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { FileName } from '../../../kit/content/FileName'
import { Badge } from '../../../kit/controls/Badge'
import { IconAction } from '../../../kit/controls/IconAction'
import { Spinner } from '../../../kit/controls/Spinner'
import { baseName } from '../../../kit/format'
import { ThumbnailPlayButton } from '../../../media/ThumbnailPlayButton'
import type { SceneVideo } from '../work/sceneVideo'
import { useSceneDetectorStore } from '../work/sceneWork'

/** In seconds. A shorter video seldom has more than one scene. */
const SHORT = 2

interface SourceVideoRowProps {
  video: SceneVideo
  onPreview(): void
  onRemove(): void
}

/** A video, how long it is, and how far it is with it. */
export function SourceVideoRow({ video, onPreview, onRemove }: SourceVideoRowProps) {
  const { t } = useTranslation()
  const { run } = useSceneDetectorStore().state
  // A length that is not known counts as 0, and then no length is shown.
  const { path, fault, durationSecs = 0 } = video
  // Below `SHORT` the length is a warning with one decimal, such as 1.4s; from there on it is
  // rounded down, so 12.9 shows as 12s. Removing is blocked while an export runs.
  return (
    <li className="flex items-center gap-3">
      <ThumbnailPlayButton path={path} onPlay={onPreview} />
      <div className="grid min-w-0 grow gap-0.5">
        <FileName className="text-sm">{baseName(path)}</FileName>
        <Status video={video} />
      </div>
      {!fault &&
        durationSecs > 0 &&
        (durationSecs < SHORT ? (
          <Badge variant="warning" title={t('sceneDetector.shortVideo')}>
            {durationSecs.toFixed(1)}s · {t('mediaPool.shortClipBadge')}
          </Badge>
        ) : (
          <span className="text-muted-foreground text-xs tabular-nums">
            {Math.floor(durationSecs)}s
          </span>
        ))}
      <IconAction
        size="icon-sm"
        label={t('sceneDetector.removeVideo')}
        name={baseName(path)}
        disabled={run !== null}
        onClick={onRemove}
      >
        <Trash2 />
      </IconAction>
    </li>
  )
}

function Status({ video }: { video: SceneVideo }) {
  const { t } = useTranslation()
  const { run, detections, exported } = useSceneDetectorStore().state
  const { path, fault, cuts } = video
  // The order of these tests decides what is shown when several hold. A fault hides everything
  // else, and work that is going on comes before older results.
  if (fault) {
    return (
      <span className="text-destructive-foreground text-xs">
        {t(`exportWorkflow.fault.${fault}`)}
      </span>
    )
  }
  if (detections.has(path)) return <Busy>{t('sceneDetector.statusDetecting')}</Busy>
  // `done` serves as the index of the video in work: with 1 done out of three, that is
  // `videos[1]`. Without a run, or past the end, nothing matches.
  if (run?.videos[run.done]?.path === path) return <Busy>{t('sceneDetector.statusSplitting')}</Busy>
  // Compares by identity, so a video that the store has replaced by a new object counts as saved
  // only if that very object is in `exported`.
  if (exported.includes(video)) {
    return (
      <span className="flex items-center gap-1 text-success-foreground text-xs">
        <Check aria-hidden className="size-3.5" />
        {t('sceneDetector.splitDone', { count: video.exported?.files.length })}
      </span>
    )
  }
  // No cuts at all means not yet detected, and shows nothing. An empty list is a result: one
  // scene.
  if (!cuts) return null
  // Cuts lie between scenes, so two cuts make three scenes.
  const scenes = cuts.length + 1
  return (
    <span className="text-muted-foreground text-xs">
      {t('sceneDetector.detected', { count: scenes, scenes })}
    </span>
  )
}

const Busy = ({ children }: { children: ReactNode }) => (
  <span className="flex items-center gap-1 text-muted-foreground text-xs">
    <Spinner className="size-3.5" />
    {children}
  </span>
)
