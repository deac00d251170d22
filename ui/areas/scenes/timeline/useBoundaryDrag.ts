import type { PointerEvent, RefObject } from 'react'
import { MIN_PART_GAP, type SceneSegment } from '../../../../common/scenes/edits'
import { useDragged } from '../../../timeline/useDragged'
import { timeAt, useTimelineDrag } from '../../../timeline/useTimelineDrag'

/** Moves one of the times at which parts begin or end as far as its neighbours let it. */
export function moveBoundary(
  bounds: number[],
  index: number,
  time: number,
  duration: number,
): number[] {
  const before = bounds[index - 1]
  const after = bounds[index + 1]
  const min = before === undefined ? 0 : before + MIN_PART_GAP
  const max = after === undefined ? duration : after - MIN_PART_GAP
  return min > max ? bounds : bounds.with(index, Math.min(Math.max(time, min), max))
}

/** Where the parts begin and end while the user drags one of these times. */
interface BoundaryDrag {
  index: number
  bounds: number[]
  /** From the pointer to what it holds, in pixels. */
  grip: number
}

export interface PartBoundaries {
  duration: number
  /** Ascending. */
  cuts: number[]
  segments: SceneSegment[]
  onChangeCuts(times: number[]): void
  onTrimChange(start: number, end: number): void
  /** Shows the picture at this second. */
  onSeek(seconds: number): void
}

const boundsOf = (segments: SceneSegment[]) => [
  ...segments.slice(0, 1).map(({ start }) => start),
  ...segments.map(({ end }) => end),
]

/**
 * While the user drags, the video shows the picture there; the change is told when they let go. `begin` takes
 * the press on what stands for a boundary.
 */
export function useBoundaryDrag(
  { duration, cuts, segments, onChangeCuts, onTrimChange, onSeek }: PartBoundaries,
  boxRef: RefObject<HTMLElement | null>,
) {
  const { shown, latest, show } = useDragged<BoundaryDrag>()

  function move(clientX: number) {
    const drag = latest.current
    if (!drag) return
    const time = timeAt(clientX + drag.grip, boxRef.current, duration)
    const bounds = moveBoundary(drag.bounds, drag.index, time, duration)
    show({ ...drag, bounds })
    onSeek(bounds[drag.index] as number)
  }

  function end() {
    const drag = latest.current
    if (!drag) return
    show(null)
    const { index, bounds } = drag
    const before = boundsOf(segments)[index]
    const time = bounds[index] as number
    if (time === before) return
    if (index === 0 || index === bounds.length - 1) {
      onTrimChange(bounds[0] as number, bounds.at(-1) as number)
    } else {
      onChangeCuts(cuts.map((cut) => (cut === before ? time : cut)))
    }
  }

  const { onPointerDown, ...handlers } = useTimelineDrag(move, end)
  return {
    drag: shown,
    handlers,
    begin(event: PointerEvent, index: number) {
      const box = boxRef.current?.getBoundingClientRect()
      const bounds = boundsOf(segments)
      if (!box) return
      const place = box.left + ((bounds[index] as number) / duration) * box.width
      onPointerDown(event)
      show({ index, bounds, grip: place - event.clientX })
    },
  }
}
