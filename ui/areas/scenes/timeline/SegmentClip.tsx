import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import type { EditToolId, SceneSegment } from '../../../../common/scenes/edits'
import { cn } from '../../../kit/cn'
import { EDIT_TOOLS } from '../editor/editTools'

/** What a part has room for: nothing, an edge, handles at both ends, or also its number. */
export type ClipRoom = 0 | 1 | 2 | 3

/** For so many pixels. Between the handles, which take 24, there must be room to press the part. */
export const clipRoom = (width: number): ClipRoom =>
  width < 4 ? 0 : width < 40 ? 1 : width < 44 ? 2 : 3

interface SegmentClipProps extends SceneSegment {
  index: number
  duration: number
  room: ClipRoom
  selected: boolean
  /** Those with which the part has been edited on its own. */
  ownTools: EditToolId[]
  disabled: boolean
  onSelect(index: number): void
}

/**
 * A part of the video, over its pictures. `data-boundary` marks what moves its ends. There can be
 * hundreds, so they are drawn anew only when something of them changes.
 */
export const SegmentClip = memo(function SegmentClip(props: SegmentClipProps) {
  const { start, end, dropped, index, duration, room, selected, ownTools, disabled } = props
  const { t } = useTranslation()
  return (
    <div
      data-slot="segment-clip"
      data-selected={selected || undefined}
      className="group/clip absolute inset-y-0"
      style={{
        left: `${(start / duration) * 100}%`,
        width: `${((end - start) / duration) * 100}%`,
      }}
    >
      <button
        type="button"
        aria-label={t('editWorkflow.editingSegment', { index: index + 1 })}
        aria-pressed={selected}
        onClick={() => props.onSelect(index)}
        className={cn(
          'focus-ring absolute inset-0 border-background',
          room >= 1 && 'border-x',
          dropped && 'bg-background/70 backdrop-grayscale',
        )}
      />
      {room === 3 && (
        <span
          className={cn(
            'pointer-events-none absolute bottom-1.5 left-4 flex max-w-[calc(100%-32px)] items-center gap-1 overflow-hidden rounded bg-black/60 px-1 py-0.5 text-[10px] text-white leading-none',
            dropped && 'line-through opacity-70',
          )}
        >
          {index + 1}
          {ownTools.map((tool) => {
            const Icon = EDIT_TOOLS[tool]
            return <Icon key={tool} className="size-3 shrink-0" />
          })}
        </span>
      )}
      {!disabled && (
        <div className="pointer-events-none absolute inset-0 hidden border-3 border-amber-500 forced-colors:border-[Highlight] group-hover/clip:block group-data-selected/clip:block">
          {room >= 2 && (
            <>
              <EdgeHandle boundary={index} className="-left-0.75" />
              <EdgeHandle boundary={index + 1} className="-right-0.75" />
            </>
          )}
        </div>
      )}
    </div>
  )
})

/** It reaches over the frame to the white line of the cut, where most would press. */
const EdgeHandle = ({ boundary, className }: { boundary: number; className: string }) => (
  <div
    data-boundary={boundary}
    className={cn(
      'pointer-events-auto absolute inset-y-0 flex w-3 cursor-ew-resize touch-none items-center justify-center bg-amber-500 forced-colors:bg-[Highlight]',
      className,
    )}
  >
    <div className="h-6 w-1 rounded-full bg-black/70 forced-colors:bg-[HighlightText]" />
  </div>
)
