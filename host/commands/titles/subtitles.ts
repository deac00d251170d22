import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { Effect } from 'effect'
import type { SubtitleOverlay } from '../../../common/titles'
import { tryIo } from '../../lib/tryIo'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { fitsAnimation, joinStills, LEAD_IN_SEC, type Still } from './animatedPng'
import { VIDEO_COLOURS } from './templateEffect'

interface SubtitleTrack {
  path: string
  x: number
  y: number
}

/**
 * Writes subtitles that follow each other as one animated picture. With an input for each, FFmpeg
 * would keep two frames of the video in memory for every line of text.
 */
export const writeSubtitles = Effect.fnUntraced(function* (
  subtitles: SubtitleOverlay[],
  folder: string,
) {
  const stills = yield* Effect.forEach(subtitles, (subtitle, index) =>
    Effect.map(readPicture(subtitle, join(folder, `subtitle-${index}`)), (png) => ({
      png,
      x: Math.round(subtitle.x),
      y: Math.round(subtitle.y),
      startMs: Math.round(subtitle.start_sec * 1000),
      endMs: Math.round(subtitle.end_sec * 1000),
    })),
  )
  return yield* Effect.forEach(splitIntoTracks(stills), (track, index) => {
    const { png, x, y } = joinStills(track)
    const path = join(folder, `subtitles-${index}.png`)
    return Effect.as(
      tryIo(() => writeFile(path, png)),
      { path, x, y },
    )
  })
})

const readPicture = Effect.fnUntraced(function* ({ png_b64 }: SubtitleOverlay, path: string) {
  const png = Buffer.from(png_b64, 'base64')
  if (fitsAnimation(png)) return png
  yield* tryIo(() => writeFile(path, png))
  const runner = yield* FfmpegRunner
  yield* runner.runSimple(['-i', path, '-pix_fmt', 'rgba', `${path}.png`])
  return yield* tryIo(() => readFile(`${path}.png`))
})

/** What overlaps an earlier subtitle in time comes on a track above it. */
function splitIntoTracks(stills: Still[]) {
  const tracks: Still[][] = []
  for (const still of stills) {
    if (still.endMs <= still.startMs) continue
    const below = tracks.findLastIndex((track) =>
      track.some(({ startMs, endMs }) => startMs < still.endMs && still.startMs < endMs),
    )
    tracks[below + 1] = [...(tracks[below + 1] ?? []), still]
  }
  return tracks.map((track) => track.sort((a, b) => a.startMs - b.startMs))
}

/**
 * Lays the tracks, which are FFmpeg's inputs from `firstInput` on, over the picture `[v]` of a graph.
 * The result is `picture`.
 */
export function withSubtitles(graph: string, tracks: SubtitleTrack[], firstInput: number) {
  const chains = [graph]
  let picture = '[v]'
  for (const [index, { x, y }] of tracks.entries()) {
    const above = `[subtitled${index}]`
    chains.push(
      `[${firstInput + index}:v]setpts=PTS-${LEAD_IN_SEC}/TB,${VIDEO_COLOURS}[track${index}]`,
      `${picture}[track${index}]overlay=${x}:${y}${above}`,
    )
    picture = above
  }
  return { graph: chains.join(';'), picture }
}
