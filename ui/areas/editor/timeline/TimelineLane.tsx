import { memo, useRef } from 'react'
import type { EditorTrack } from '../../../../common/editor'
import { cn } from '../../../kit/cn'
import { isSameList } from '../../../kit/isSameList'
import { useIsNear } from '../../../kit/useIsNear'
import { useTimelinePart } from '../../../timeline/TimelineViewport'
import { endOf } from '../document/clipTimes'
import { clipKind, findAsset } from '../document/editorDocument'
import { useEditorDocument } from '../work/editorWork'
import { ClipBlock } from './ClipBlock'
import { byStart } from './clipKeys'
import { useTrackName } from './useTrackName'

/** Above and below its clips, in pixels. */
const PADDING = 4
/** In a narrower clip there is no room for all that is told of it. */
const LABELLED_PX = 72
/** In a narrower text not even a short word could be read. */
const READABLE_PX = 24
/** In a narrower film nothing could be made out. Hundreds of them would take the page a minute. */
const PICTURED_PX = 16

interface TimelineLaneProps {
  track: EditorTrack
  /** Of the timeline, in seconds. */
  duration: number
  /** In pixels. */
  height: number
  /** What the user moves or drags by an end. */
  draggedId: string | null
  /** A file that is dragged here would be put on it. */
  isTarget: boolean
  /** Tab leads to this clip of it, wherever that is. */
  tabClipId: string | null
}

/** The clips of a lane, as far as the user sees them or soon may. */
export const TimelineLane = memo(function TimelineLane(props: TimelineLaneProps) {
  const { track, duration, height, draggedId, isTarget, tabClipId } = props
  const lane = useRef<HTMLDivElement>(null)
  const isNear = useIsNear(lane)
  const { from, to, pxPerSecond } = useTimelinePart()
  const document = useEditorDocument(
    (all) => ({
      ...all,
      clips: all.clips.filter(({ trackId }) => trackId === track.id).toSorted(byStart),
    }),
    (one, other) =>
      isSameList(one.clips, other.clips) &&
      one.assets === other.assets &&
      one.selectedClipIds === other.selectedClipIds,
  )
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would be a form's
    <div
      ref={lane}
      role="group"
      aria-label={useTrackName(track)}
      data-slot="timeline-lane"
      data-lane={track.id}
      data-hidden={(track.kind === 'visual' && track.hidden) || undefined}
      className={cn(
        'relative border-b',
        isTarget && 'bg-primary/12 forced-colors:outline-2 forced-colors:outline-[Highlight]',
      )}
      style={{ height, paddingBlock: PADDING }}
    >
      <div className="relative h-full">
        {document.clips.map((clip) => {
          const isDragged = clip.id === draggedId
          const width = clip.durationSec * pxPerSecond
          const isSeen = isNear && clip.startSec <= to && endOf(clip) >= from
          return (
            (isSeen || isDragged || clip.id === tabClipId) && (
              <ClipBlock
                key={clip.id}
                clip={clip}
                kind={track.kind === 'audio' ? 'audio' : clipKind(document, clip)}
                duration={duration}
                asset={findAsset(document, clip.assetId)}
                height={height - 2 * PADDING}
                hasLabel={width >= LABELLED_PX}
                isReadable={width >= READABLE_PX}
                isPictured={width >= PICTURED_PX}
                isSelected={document.selectedClipIds.includes(clip.id)}
                isDragged={isDragged}
                isLocked={track.locked}
                isTabStop={clip.id === tabClipId}
              />
            )
          )
        })}
      </div>
    </div>
  )
})
