import { createAtom } from '@xstate/store-react'

/** A picture of a video for its timeline, as the thread that makes them sends it. */
export interface Frame {
  key: string
  /** A data URL; empty where the video has none. */
  picture: string
}

/** A few hours' worth, in some ten megabytes. */
const MOST_FRAMES = 2000

/** The ones not used for the longest time come first. */
const frames = new Map<string, string>()

/** Changes with each new one. */
export const framesMade = createAtom(0)

export function keepFrame({ key, picture }: Frame) {
  const [oldest] = frames.keys()
  if (oldest && frames.size >= MOST_FRAMES) frames.delete(oldest)
  frames.set(key, picture)
  framesMade.set((count) => count + 1)
}

export function cachedFrame(key: string): string | undefined {
  const picture = frames.get(key)
  if (picture === undefined) return undefined
  frames.delete(key)
  frames.set(key, picture)
  return picture
}
