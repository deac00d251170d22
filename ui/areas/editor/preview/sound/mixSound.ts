import type { EditorClip } from '../../../../../common/editor'
import { fadeAt } from '../../../../../common/editor/animations'
import { DEFAULT_SAMPLE_RATE } from '../../../../../common/media'
import { type EditorAsset, type EditorDocument, findAsset } from '../../document/editorDocument'
import { isHeard } from '../../document/shownClips'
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

interface HeardClip {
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
  const clips = document.clips.flatMap((clip) => {
    const asset = findAsset(document, clip.assetId)
    const isUsable = asset?.filePath && !asset.fault && isHeard(document, clip)
    return isUsable ? { clip, asset, ...samplesOf(clip) } : []
  })
  const heard = new Map<EditorClip, HeardClip>()
  let position = sampleAt(fromSec)

  function open(clip: EditorClip, { filePath }: EditorAsset, from: number): HeardClip {
    const lent = films.lend(filePath ?? '')
    const read = lent.film.then(
      (film) => soundOfClip(film, clip, from),
      () => async (count: number) => silence(count),
    )
    return { lent, read }
  }
  const giveBack = (clip: EditorClip) => {
    heard.get(clip)?.lent.giveBack()
    heard.delete(clip)
  }

  return {
    async next(count) {
      const mix = silence(count)
      const [from, to] = [position, position + count]
      position = to
      const parts = clips
        .filter(({ first, end }) => first < to && from < end)
        .map(async ({ clip, asset, first, end }) => {
          const start = Math.max(from, first)
          const own = heard.get(clip) ?? open(clip, asset, start - first)
          heard.set(clip, own)
          const wanted = Math.min(to, end) - start
          const read = await own.read
          const samples = await read(wanted).catch(() => silence(wanted)) // its file is damaged there
          addTo(mix, samples, start - from, loudness(clip, start - first))
          if (end <= to) giveBack(clip)
        })
      await Promise.all(parts)
      return mix
    },
    close() {
      for (const clip of heard.keys()) giveBack(clip)
    },
  }
}

const samplesOf = ({ startSec, durationSec }: EditorClip) => ({
  first: sampleAt(startSec),
  end: sampleAt(startSec + durationSec),
})

/** How loud a clip is, so many samples after one of its own. */
function loudness(clip: EditorClip, first: number) {
  const { volume, durationSec, fadeInSec, fadeOutSec } = clip
  if (fadeInSec === 0 && fadeOutSec === 0) return () => volume
  const faded = { durationSec, fadeInSec, fadeOutSec }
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
