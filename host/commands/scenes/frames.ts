import { resolve } from 'node:path'
import { KEEP_FILTERS, secondsArg } from '../../lib/media/filters'
import { parseFps } from '../../lib/media/probeResult'
import { type Span, WHOLE } from '../../lib/media/readThrough'

export const WINDOW_FRAMES = 100
export const FRAME_WIDTH = 48
export const FRAME_HEIGHT = 27
export const FRAME_BYTES = FRAME_WIDTH * FRAME_HEIGHT * 3
/** Frames between the starts of two windows. */
export const STRIDE = 50

/** A window's frames before and after those that it scores: there the model sees what is around them. */
export const CONTEXT_FRAMES = (WINDOW_FRAMES - STRIDE) / 2

/**
 * Has FFmpeg give every picture of a part in a tiny size, and tell when each is shown, counted from its
 * start. The first and the last are repeated, so that those near the ends have a whole window around them too.
 */
export const decodeArgs = (path: string, { start, end }: Span) => {
  const ends = `start=${CONTEXT_FRAMES}:stop=${WINDOW_FRAMES - CONTEXT_FRAMES}`
  return [
    ...['-nostats', '-loglevel', 'info'],
    ...['-filter_threads', '1'], // several would all read the whole large picture
    ...KEEP_FILTERS,
    ...(start > 0 ? ['-ss', secondsArg(start)] : []),
    ...(end < WHOLE.end ? ['-t', secondsArg(end - start)] : []),
    ...['-i', resolve(path), '-map', '0:V:0'],
    '-vf',
    `scale=${FRAME_WIDTH}:${FRAME_HEIGHT},showinfo,tpad=${ends}:start_mode=clone:stop_mode=clone`,
    ...['-fps_mode', 'passthrough', '-pix_fmt', 'rgb24', '-f', 'rawvideo', '-'],
  ]
}

/** Cuts the frames into blocks, which overlap so that each frame is scored in one of them. */
export function frameBlocks(windowsPerBlock: number) {
  const scoredBytes = windowsPerBlock * STRIDE * FRAME_BYTES
  const blockBytes = scoredBytes + 2 * CONTEXT_FRAMES * FRAME_BYTES
  let parts: Buffer[] = []
  let length = 0
  return {
    feed(bytes: Buffer) {
      parts.push(bytes)
      length += bytes.length
      if (length < blockBytes) return []
      const blocks: Uint8Array[] = []
      let rest = Buffer.concat(parts)
      for (; rest.length >= blockBytes; rest = rest.subarray(scoredBytes)) {
        blocks.push(rest.subarray(0, blockBytes))
      }
      parts = [rest]
      length = rest.length
      return blocks
    },
    end: () => Buffer.concat(parts),
  }
}

/** How much each frame of a block that is scored differs from the one before it. */
export function changesIn(block: Uint8Array) {
  const changes: number[] = []
  const end = block.length - CONTEXT_FRAMES * FRAME_BYTES
  for (let start = CONTEXT_FRAMES * FRAME_BYTES; start < end; start += FRAME_BYTES) {
    let change = 0
    for (let at = start; at < start + FRAME_BYTES; at++) {
      change += Math.abs((block[at] ?? 0) - (block[at - FRAME_BYTES] ?? 0))
    }
    changes.push(change)
  }
  return changes
}

/** Reads in FFmpeg's messages when each picture is shown, in seconds. */
export function frameTimes() {
  const times: number[] = []
  let unit = 0
  let rest = ''

  function feedLine(line: string) {
    const [, fraction] = /config in time_base: (\S+),/.exec(line) ?? []
    if (fraction) unit = parseFps(fraction) ?? 0
    // Its "pts_time" has six digits in all, which are too few after some minutes.
    const [, ticks] = /Parsed_showinfo\S* @ \S+ n: *\d+ pts: *(-?\d+)/.exec(line) ?? []
    if (ticks) times.push(Number(ticks) * unit)
  }
  return {
    times,
    feed(text: string) {
      const lines = (rest + text).split('\n')
      rest = lines.pop() ?? ''
      lines.forEach(feedLine)
    },
  }
}
