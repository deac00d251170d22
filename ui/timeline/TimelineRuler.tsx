/*
 * Draws the ticks of a timeline, with labels at the major ones. Only the part that
 * `useTimelinePart` reports is passed on to `rulerTicks`, and each tick is placed in percent, so
 * it keeps its place when the parent grows wider.
 */
import { cn } from '../kit/cn'
import { rulerLabel, rulerTicks } from './ruler'
import { useTimelinePart } from './TimelineViewport'

/** Stands on the lower edge of its positioned parent, and fills it. */
export function TimelineRuler({ duration, zoom = 1 }: { duration: number; zoom?: number }) {
  const { from, to } = useTimelinePart()
  return rulerTicks(duration, zoom, from, to).map(({ time, major }) => {
    // In percent, which also decides how the label lies: at 0 it begins at its tick, beyond 97 it
    // ends there, and between them it is centred. Centred labels would stick out at the two ends.
    const place = (time / duration) * 100
    return (
      <div key={time} className="absolute bottom-0" style={{ left: `${place}%` }}>
        <div className={cn('w-px bg-muted-foreground/50', major ? 'h-2' : 'h-1')} />
        {major && (
          <span
            className={cn(
              'absolute bottom-3 left-0 text-[10px] text-muted-foreground tabular-nums leading-none',
              place > 97 ? '-translate-x-full' : place > 0 && '-translate-x-1/2',
            )}
          >
            {rulerLabel(time)}
          </span>
        )}
      </div>
    )
  })
}
