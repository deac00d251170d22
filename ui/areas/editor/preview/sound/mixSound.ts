/*
 * Turns the audible clips of a document into one stereo stream that is handed out in portions of
 * any length. Each span in which a clip is heard becomes a part with its bounds in timeline
 * samples, and a portion is the sum of the parts that overlap it. A part's film is borrowed when
 * the stream first reaches it and given back at its end or on closing. Readers only move forward,
 * so the stream cannot jump; a new place needs a new mix.
 */
import type { EditorClip } from '../../../../../common/editor'
import { fadeAt } from '../../../../../common/editor/animations'
import { DEFAULT_SAMPLE_RATE } from '../../../../../common/media'
import { type EditorDocument, findAsset } from '../../document/editorDocument'
import { heardClips } from '../../document/shownClips'
import type { Film, Films, LentFilm } from '../media/films'
import { readSamples, type Stereo, silence } from './samples'
import { inAnyPortion, type ReadSound, stretchSound } from './stretchSound'

export const sampleAt = (sec: number): number => Math.round(sec * DEFAULT_SAMPLE_RATE)

/** The sound of a clip from a sample of the clip on, so many samples at a time. */
function soundOfClip(film: Film, clip: EditorClip, from: number) {
  const first = sampleAt(clip.inSec)
  const end = sampleAt(clip.outSec)
  const read: ReadSound = async (at, count) => {
    if (!clip.reverse) return readSamples(film, first + at, count)
    // Counts back from the end of the clip: with an end of 1000, the first 100 samples are 900 to
    // 999, turned round so that 999 is heard first.
    const samples = await readSamples(film, end - at - count, count)
    return samples.map((side) => side.reverse()) as Stereo
  }
  if (clip.speed !== 1) return inAnyPortion(stretchSound(read, clip.speed, from))
  let at = from
  return (count: number) => {
    at += count
    return read(at - count, count)
  }
}

/** A clip for some time in which it is heard, in samples of the timeline. */
interface Part {
  clip: EditorClip
  path: string
  first: number
  end: number
}

interface OpenPart {
  lent: LentFilm
  read: Promise<(count: number) => Promise<Stereo>>
}

export interface SoundMix {
  /** What is heard next; each call goes on where the last one ended. */
  next(count: number): Promise<Stereo>
  close(): void
}

/** Mixes what is heard of a document, from a second on. */
export function mixSound(document: EditorDocument, films: Films, fromSec: number): SoundMix {
  const parts = heardClips(document).flatMap(({ clip, spans }): Part[] => {
    const { filePath, fault } = findAsset(document, clip.assetId) ?? {}
    if (!filePath || fault) return []
    return spans.map(({ startSec, endSec }) => {
      return { clip, path: filePath, first: sampleAt(startSec), end: sampleAt(endSec) }
    })
  })
  const opened = new Map<Part, OpenPart>()
  let position = sampleAt(fromSec)

  function open({ clip, path }: Part, from: number): OpenPart {
    const lent = films.lend(path)
    // A film that cannot be opened gives silence of the wanted length, so the other clips are
    // still heard.
    const read = lent.film.then(
      (film) => soundOfClip(film, clip, from),
      () => async (count: number) => silence(count),
    )
    return { lent, read }
  }
  const giveBack = (part: Part) => {
    opened.get(part)?.lent.giveBack()
    opened.delete(part)
  }

  return {
    async next(count) {
      const mix = silence(count)
      const [from, to] = [position, position + count]
      // Moved on before anything is awaited, so a call made meanwhile gets the next stretch and
      // not the same one.
      position = to
      const heard = parts
        .filter(({ first, end }) => first < to && from < end)
        .map(async (part) => {
          const { clip, first, end } = part
          const start = Math.max(from, first)
          // Counted from the start of the clip, not of the span, since both the place in the file
          // and the fades depend on it: a clip from 2000 on that is entered at 5000 has played
          // 3000.
          const played = start - sampleAt(clip.startSec)
          const own = opened.get(part) ?? open(part, played)
          // Kept before the first wait, so that closing in the meantime finds the film and gives
          // it back.
          opened.set(part, own)
          const wanted = Math.min(to, end) - start
          const read = await own.read
          const samples = await read(wanted).catch(() => silence(wanted)) // its file is damaged there
          addTo(mix, samples, start - from, loudness(clip, played))
          if (end <= to) giveBack(part)
        })
      await Promise.all(heard)
      return mix
    },
    close() {
      for (const part of opened.keys()) giveBack(part)
    },
  }
}

/** How loud a clip is, so many samples after one of its own. */
function loudness(clip: EditorClip, first: number) {
  const { volume, durationSec, fadeInSec, fadeOutSec } = clip
  if (fadeInSec === 0 && fadeOutSec === 0) return () => volume
  const faded = { durationSec, fadeInSec, fadeOutSec }
  // Fades run over the whole clip, so the samples before this portion are added first.
  return (at: number) => volume * fadeAt(faded, (first + at) / DEFAULT_SAMPLE_RATE)
}

function addTo(mix: Stereo, samples: Stereo, from: number, gainAt: (at: number) => number) {
  const [left, right] = mix
  const [ownLeft, ownRight] = samples
  for (let at = 0; at < ownLeft.length; at++) {
    const gain = gainAt(at)
    left[from + at] = (left[from + at] ?? 0) + gain * (ownLeft[at] ?? 0)
    right[from + at] = (right[from + at] ?? 0) + gain * (ownRight[at] ?? 0)
  }
}
