import { DEFAULT_SAMPLE_RATE } from '../../../../../common/media'
import type { EditorDocument } from '../../document/editorDocument'
import type { Films } from '../media/films'
import { mixSound, type SoundMix } from './mixSound'
import type { Stereo } from './samples'

/** Sound is mixed in portions, each of which begins with the very sample after the last one. */
const PORTION = DEFAULT_SAMPLE_RATE / 4
const PORTION_SECS = PORTION / DEFAULT_SAMPLE_RATE
/** So much is ready before it is heard: more than is decoded at once, and the computer may be busy meanwhile. */
const AHEAD_SECS = 3

/** It takes some time until the sound is held. */
const START_SECS = 0.05

export interface PlayedSound {
  /** Which second of the timeline is heard. */
  sec(): number
  /** Whether it can go on without a gap. */
  isReady(): boolean
  /** It goes on where it was held. */
  hold(): void
  goOn(): void
  /** Has the document be heard as it is now. */
  change(document: EditorDocument): void
  stop(): void
}

/**
 * Plays what is heard of a document, from a second on; at first it is held. `onPortion` is called for each
 * portion that is ready or over, also while the window is hidden, in which neither frames nor timers come in time.
 */
export function playSound(
  context: AudioContext,
  films: Films,
  document: EditorDocument,
  fromSec: number,
  onPortion: () => void,
): PlayedSound {
  const start = context.currentTime + START_SECS
  const timeOf = (index: number) => start + index * PORTION_SECS
  const secOf = (index: number) => fromSec + index * PORTION_SECS
  const planned = new Map<number, AudioBufferSourceNode>()
  let mix: SoundMix = mixSound(document, films, fromSec)
  let next = 0
  let isMixing = false
  let isOver = false

  async function fill() {
    if (isMixing) return
    isMixing = true
    while (!isOver && timeOf(next) < context.currentTime + AHEAD_SECS) {
      const [own, index] = [mix, next++]
      const samples = await own.next(PORTION)
      if (own !== mix || isOver) continue
      plan(index, samples)
      onPortion()
    }
    isMixing = false
  }

  function plan(index: number, [left, right]: Stereo) {
    const late = context.currentTime - timeOf(index)
    if (late > PORTION_SECS || (late > 0 && planned.has(index))) return
    remove(index)
    const buffer = new AudioBuffer({
      length: PORTION,
      numberOfChannels: 2,
      sampleRate: DEFAULT_SAMPLE_RATE,
    })
    buffer.copyToChannel(left, 0)
    buffer.copyToChannel(right, 1)
    const source = new AudioBufferSourceNode(context, { buffer })
    source.connect(context.destination)
    source.onended = () => {
      planned.delete(index)
      fill()
      onPortion()
    }
    source.start(timeOf(index) + Math.max(0, late), Math.max(0, late))
    planned.set(index, source)
  }

  function remove(index: number) {
    const source = planned.get(index)
    if (!source) return
    source.onended = null
    source.stop()
    source.disconnect()
    planned.delete(index)
  }

  context.suspend()
  fill()
  return {
    sec: () => fromSec + Math.max(0, context.currentTime - context.outputLatency - start),
    isReady: () => planned.size > 1,
    hold: () => void context.suspend(),
    goOn: () => void context.resume(),
    change(latest) {
      mix.close()
      next = Math.floor((context.currentTime - start) / PORTION_SECS) + 2
      mix = mixSound(latest, films, secOf(next))
      fill()
    },
    stop() {
      isOver = true
      mix.close()
      for (const index of [...planned.keys()]) remove(index)
      context.suspend()
    },
  }
}
