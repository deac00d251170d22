import type { EditorClip, KaraokeTiming, KaraokeWord } from '../../../../common/editor'

/** A word, by its place in the text. */
interface LitWord extends KaraokeWord {
  index: number
}

/** Once the user has written other words, nobody knows when these are spoken. */
export const karaokeMatchesContent = (content: string, { words }: KaraokeTiming): boolean =>
  content.split(/\s+/).filter(Boolean).length === words.length

/** Between these seconds a clip is in its place. */
function animationWindow({ durationSec, transition, exit }: EditorClip) {
  const lengthOf = (sec = 0) => Math.min(Math.max(0, sec), durationSec)
  return {
    fromSec: lengthOf(transition?.durationSec),
    toSec: durationSec - lengthOf(exit?.durationSec),
  }
}

/** When each word is lit: none while the text still comes, or already goes. */
export function karaokeWords(clip: EditorClip): LitWord[] {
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

/** The word that is lit so many seconds after the clip's start; -1 for none. */
export const activeKaraokeWordIndex = (clip: EditorClip, sec: number): number =>
  karaokeWords(clip).find(({ startSec, endSec }) => startSec <= sec && sec < endSec)?.index ?? -1
