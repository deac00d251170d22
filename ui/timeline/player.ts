import type { RefObject } from 'react'

/** What a timeline follows: a video, or a clock that tells its changes with the same events. */
export type Player = EventTarget & Readonly<Pick<HTMLMediaElement, 'currentTime' | 'paused'>>
export type PlayerRef = RefObject<Player | null>

const CHANGES = ['play', 'pause', 'seeking', 'seeked']

/** Runs `show` now, with each frame while the player plays, and when its time is changed. */
export function onEachFrame(player: Player, show: () => void): () => void {
  let nextFrame = 0
  function run() {
    cancelAnimationFrame(nextFrame)
    if (!player.paused) nextFrame = requestAnimationFrame(run)
    show()
  }
  for (const change of CHANGES) player.addEventListener(change, run)
  run()
  return () => {
    cancelAnimationFrame(nextFrame)
    for (const change of CHANGES) player.removeEventListener(change, run)
  }
}
