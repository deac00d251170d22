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

const destinations = new WeakMap<Player, number>()

/** Where films begin on their own clocks, by which their players go. */
const starts = new WeakMap<Player, number>()
const startOf = (player: Player) => starts.get(player) ?? 0

/** Where the player is, or where it will be once it has reached another place on the way there. */
export const timeOf = (player: Player): number =>
  Math.max(0, (destinations.get(player) ?? player.currentTime) - startOf(player))

/** From now on times are counted from there, as the host counts them. */
export function countFrom(video: HTMLVideoElement, start: number): void {
  if (start === startOf(video)) return
  const time = timeOf(video)
  starts.set(video, start)
  seekVideo(video, time)
}

/**
 * A video shows nothing of a place that it has to leave before it got there. So while the user drags,
 * it goes on to the latest place only when it has arrived somewhere.
 */
export function seekVideo(video: HTMLVideoElement, seconds: number): void {
  const destination = seconds + startOf(video)
  if (!video.seeking) {
    destinations.delete(video)
    video.currentTime = destination
    return
  }
  if (!destinations.has(video)) video.addEventListener('seeked', goOn, { once: true })
  destinations.set(video, destination)
  video.dispatchEvent(new Event('seeking')) // for those who show the time
}

function goOn({ currentTarget }: Event) {
  const video = currentTarget as HTMLVideoElement
  const destination = destinations.get(video)
  destinations.delete(video)
  if (destination !== undefined) video.currentTime = destination
}
