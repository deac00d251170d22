import type { ComponentProps, ReactNode } from 'react'
import { cn } from '../kit/cn'

interface TimelineBarProps extends ComponentProps<'div'> {
  /** In seconds, as is `end`. */
  start: number
  end: number
  /** Of the whole timeline. */
  duration: number
  /** However short it is, the user can see and drag it. */
  minPx?: number
  /** Lies behind the label. */
  picture?: ReactNode
}

/** When something is seen or heard, with an end at either side to drag it by; see `useBarDrag`. */
export function TimelineBar({
  start,
  end,
  duration,
  minPx = 4,
  picture,
  className,
  children,
  ...props
}: TimelineBarProps) {
  const percent = (sec: number) => Math.min(sec / duration, 1) * 100
  const left = percent(start)
  return (
    <div
      data-slot="timeline-bar"
      className={cn(
        'absolute inset-y-0 flex cursor-grab items-center overflow-clip rounded-md border',
        className,
      )}
      style={{
        // What comes after the end of a video that has become shorter can be dragged back into it.
        left: `min(${left}%, 100% - ${minPx}px)`,
        width: `${percent(end) - left}%`,
        minWidth: minPx,
      }}
      {...props}
    >
      {picture}
      <span className="pointer-events-none sticky left-[calc(var(--names,0px)+8px)] truncate px-2.5 text-xs">
        {children}
      </span>
      <div data-part="start" className={`${GRIP} left-0`} />
      <div data-part="end" className={`${GRIP} right-0`} />
    </div>
  )
}

const GRIP =
  'absolute inset-y-0 w-2 max-w-1/4 cursor-ew-resize forced-colors:in-data-selected:bg-[Highlight]'
