/*
 * Shows the time of the player beside the whole duration, and follows the player through its
 * events.
 */
import { useEffect, useState } from 'react'
import { type PlayerRef, timeOf } from './player'
import { formatClock } from './times'

/** How far the player is, as in "0:12 / 1:05". */
export function PlaybackTime({ videoRef, duration }: { videoRef: PlayerRef; duration: number }) {
  // Kept as text, not as seconds: events within the same second set an equal string, which changes
  // nothing on the page.
  const [time, setTime] = useState(formatClock(0))
  useEffect(() => {
    const player = videoRef.current
    const show = () => setTime(formatClock(player ? timeOf(player) : 0))
    show()
    player?.addEventListener('timeupdate', show)
    // Follows a jump as soon as it begins, also while the player is paused.
    player?.addEventListener('seeking', show)
    return () => {
      player?.removeEventListener('timeupdate', show)
      player?.removeEventListener('seeking', show)
    }
  }, [videoRef])
  return (
    <span className="whitespace-nowrap text-muted-foreground text-sm tabular-nums">
      {time} / {formatClock(duration)}
    </span>
  )
}
