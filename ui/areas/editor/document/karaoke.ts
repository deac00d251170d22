import type { EditorClip, KaraokeTiming, KaraokeWord } from '../../../../common/editor'

const wordCount = (content: string) => content.split(/\s+/).filter(Boolean).length

/** Whether the words are still those that were timed, as far as their number tells. */
export const karaokeMatchesContent = (content: string, { words }: KaraokeTiming): boolean =>
  wordCount(content) === words.length

/** The time in which a clip stands in its place, in seconds after its start. */
export function animationWindow({ durationSec, transition, exit }: EditorClip) {
  const lengthOf = (sec = 0) => Math.min(Math.max(0, sec), Math.max(0, durationSec))
  return {
    fromSec: lengthOf(transition?.durationSec),
    toSec: durationSec - lengthOf(exit?.durationSec),
  }
}

/** The words that light up one after the other, while their text stands in its place. */
export function karaokeWords(clip: EditorClip): (KaraokeWord & { index: number })[] {
  const { text, karaoke } = clip
  if (!text || !karaoke || !karaokeMatchesContent(text.content, karaoke)) return []
  const { fromSec, toSec } = animationWindow(clip)
  return karaoke.words
    .map((word, index) => ({
      ...{ index, text: word.text },
      ...{ startSec: Math.max(word.startSec, fromSec), endSec: Math.min(word.endSec, toSec) },
    }))
    .filter(({ startSec, endSec }) => endSec > startSec)
}

/** The place of the word that is lit so many seconds after the start of the clip; -1 where none is. */
export const activeKaraokeWordIndex = (clip: EditorClip, sec: number): number =>
  karaokeWords(clip).find(({ startSec, endSec }) => startSec <= sec && sec < endSec)?.index ?? -1
