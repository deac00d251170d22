import type { EditorClip, KaraokeTiming, KaraokeWord } from '../../../../common/editor'
import { fadesOf } from '../../../../common/editor/animations'
import { framesOf } from '../../../../common/editor/frames'

const wordCount = (content: string) => content.split(/\s+/).filter(Boolean).length

/** Whether the words are still those that were timed, as far as their number tells. */
export const karaokeMatchesContent = (content: string, { words }: KaraokeTiming): boolean =>
  wordCount(content) === words.length

/** The time in which a clip stands in its place, in seconds after its start, and is all there. */
function animationWindow(clip: EditorClip) {
  const { durationSec, transition, exit } = clip
  const { inSec, outSec } = fadesOf(clip)
  const lengthOf = (sec: number) => Math.min(sec, Math.max(0, durationSec))
  return {
    fromSec: lengthOf(Math.max(inSec, transition?.durationSec ?? 0)),
    toSec: durationSec - lengthOf(Math.max(outSec, exit?.durationSec ?? 0)),
  }
}

/** The words that light up one after the other, while their text stands in its place. */
export function karaokeWords(clip: EditorClip): (KaraokeWord & { index: number })[] {
  const { text, karaoke } = clip
  if (!text || !karaoke || !karaokeMatchesContent(text.content, karaoke)) return []
  const { fromSec, toSec } = animationWindow(clip)
  return karaoke.words
    .map((word, index) => ({
      index,
      text: word.text,
      startSec: Math.max(word.startSec, fromSec),
      endSec: Math.min(word.endSec, toSec),
    }))
    .filter(({ startSec, endSec }) => endSec > startSec)
}

/** The place of the word that is lit in a frame of the video; -1 where none is. */
export const litWordIndex = (clip: EditorClip, frame: number): number =>
  karaokeWords(clip).find(({ startSec, endSec }) => {
    const { first, end } = framesOf({
      startSec: clip.startSec + startSec,
      durationSec: endSec - startSec,
    })
    return first <= frame && frame < end
  })?.index ?? -1
