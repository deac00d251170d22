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

/** Where videos are on the way to, in seconds of their films. */
const destinations = new WeakMap<Player, number>()

/** Where films begin on their own clocks, by which their players go. */
const starts = new WeakMap<Player, number>()
const startOf = (player: Player) => starts.get(player) ?? 0

/** Where the player is, or where it will be once it has reached another place on the way there. */
export const timeOf = (player: Player): number =>
  destinations.get(player) ?? Math.max(0, player.currentTime - startOf(player))

const loading = new WeakSet<Player>()

/** Shows another file, or the first one, at the same time as before. */
export function loadVideo(video: HTMLVideoElement, src: string): void {
  destinations.set(video, timeOf(video))
  loading.add(video)
  video.src = src
  video.addEventListener('loadedmetadata', begin, { once: true })
}

function begin(event: Event) {
  const video = event.currentTarget as HTMLVideoElement
  loading.delete(video)
  starts.set(video, video.currentTime)
  goOn(event)
}

/**
 * A video shows nothing of a place that it has to leave before it got there. So while the user drags,
 * it goes on to the latest place only when it has arrived somewhere.
 */
export function seekVideo(video: HTMLVideoElement, seconds: number): void {
  if (!loading.has(video) && !video.seeking) {
    destinations.delete(video)
    video.currentTime = startOf(video) + seconds
    return
  }
  destinations.set(video, seconds)
  video.addEventListener('seeked', goOn, { once: true })
  video.dispatchEvent(new Event('seeking')) // for those who show the time
}

function goOn({ currentTarget }: Event) {
  const video = currentTarget as HTMLVideoElement
  const destination = destinations.get(video)
  destinations.delete(video)
  if (destination !== undefined && destination !== timeOf(video)) seekVideo(video, destination)
}
