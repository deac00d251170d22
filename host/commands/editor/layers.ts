import type { ExportClip, ExportVisual } from '../../../common/editor'
import { type FrameSpan, frameAt, framesOf } from '../../../common/editor/frames'
import type { Colours } from '../../lib/media/colours'

/*
 * When each clip is seen. Frames are counted, since with rounded seconds one would sometimes be
 * missing between two clips.
 */

export interface Canvas {
  width: number
  height: number
  fps: number
}

/** Where the pictures of a clip come from. */
export interface Pictures {
  /** FFmpeg's arguments to read them from a second of the clip on. */
  input: (second: number) => string[]
  /** By how many seconds they begin earlier than that. */
  ahead?: (second: number) => number
  /** The number of the track; null for the only one. */
  track: number | null
  /** Unknown for photos, which tell FFmpeg themselves. */
  colours?: Colours
  /** The size of those that are stored as the canvas is: drawn as large, they stay as they are. */
  plainSize?: { width: number; height: number }
  /** Parts of them may be transparent. */
  mayBeClear: boolean
  speed: number
  /** One picture stands for the whole clip. */
  isStill: boolean
}

export interface Layer {
  clip: ExportClip & { visual: ExportVisual }
  pictures: Pictures
}

/** A clip, and when it is seen. */
export interface Placed extends Layer, FrameSpan {
  /** The seconds of the clip before that. */
  skipped: number
}

export const clipFrames = ({ start_sec, duration_sec }: ExportClip, fps: number): FrameSpan =>
  framesOf({ startSec: start_sec, durationSec: duration_sec }, fps)

/** The clips that are seen at all, from the lowest to the highest. */
export const placeLayers = (layers: Layer[], fps: number): Placed[] =>
  layers
    .flatMap((layer) => {
      const all = clipFrames(layer.clip, fps)
      const spans = layer.clip.visual.seen?.map(({ start_sec, end_sec }) => ({
        first: frameAt(start_sec, fps),
        end: frameAt(end_sec, fps),
      }))
      return (spans ?? [all]).map((span) => ({
        ...layer,
        ...span,
        skipped: (span.first - all.first) / fps,
      }))
    })
    .filter(({ first, end }) => first < end)
    .sort((a, b) => a.clip.visual.z_order - b.clip.visual.z_order)

export const meets = (one: FrameSpan, other: FrameSpan) =>
  one.first < other.end && other.first < one.end

/** What is seen of the clips within some frames. */
export const seenWithin = (placed: Placed[], span: FrameSpan, fps: number): Placed[] =>
  placed
    .filter((clip) => meets(clip, span))
    .map((clip) => {
      const first = Math.max(clip.first, span.first)
      const skipped = clip.skipped + (first - clip.first) / fps
      return { ...clip, first, end: Math.min(clip.end, span.end), skipped }
    })

/** What FFmpeg keeps in memory for a large film, also for a single picture of it, and for a photo, until it ends. */
const FILM_MB = 300
const PHOTO_MB = 20
const MOST_MB = 1800

/** Cuts a video into parts that can be made one after the other. */
export function partsOf(placed: Placed[], end: number): FrameSpan[] {
  const parts: FrameSpan[] = []
  let first = 0
  for (const { first: start } of placed.toSorted((a, b) => a.first - b.first)) {
    const open = placed.filter((clip) => clip.first <= start && clip.end > first)
    const photos = open.filter(({ pictures }) => pictures.isStill && pictures.track === null).length
    const megabytes = photos * PHOTO_MB + (open.length - photos) * FILM_MB
    if (megabytes <= MOST_MB || start === first) continue
    parts.push({ first, end: start })
    first = start
  }
  return [...parts, { first, end }]
}
