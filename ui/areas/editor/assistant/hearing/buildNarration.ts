import type { SpeechSpan } from '../../../../../common/speech'
import { invokeSttKnowsWords } from '../../../../client/ipcClient'
import { describeError, logWarn } from '../../../../client/logging'
import { type EditorDocument, findAsset } from '../../document/editorDocument'
import { heardClips } from '../../document/shownClips'
import { isVoice } from '../../document/sounds'
import { hearSpeech } from './hearSpeech'
import { mapSegmentsToTimeline, type NarrationLine } from './mapSegmentsToTimeline'
import { type FilePart, partsToHear, WORTH_HEARING_SEC } from './partsToHear'

/** What is said on the timeline, as far as this computer has heard it. */
export interface Narration {
  lines: NarrationLine[]
  /** Sound that the picture follows, as it speaks. */
  spokenClipIds: string[]
  /** Sound of which nobody knows whether it speaks. */
  unknownClipIds: string[]
  /** When nobody has listened, in seconds of the timeline. */
  unheard: SpeechSpan[]
}

/** Listens to what the clips play: first to voice-overs, then to films, and last to other sounds. */
export async function buildNarration(
  document: EditorDocument,
  signal: AbortSignal,
): Promise<Narration> {
  const speaking = heardClips(document)
    .filter(({ clip }) => !clip.reverse)
    .flatMap(({ clip, spans }) => {
      const file = findAsset(document, clip.assetId)
      if (!file?.filePath) return []
      const { filePath, kind } = file
      const isOwn = isVoice(file)
      return { clip, spans, filePath, isOwn, isSound: kind === 'audio' }
    })
  const rankOf = ({ isOwn, isSound }: (typeof speaking)[number]) => (isOwn ? 0 : isSound ? 2 : 1)
  const inOrder = speaking.toSorted((one, other) => rankOf(one) - rankOf(other))
  const knowsWords = await invokeSttKnowsWords('vi').catch(() => false)
  const heard = knowsWords ? await hearAll(partsToHear(inOrder), signal) : []

  const said = speaking.map(({ clip, spans, filePath, isSound, isOwn }) => {
    const part = heard.find(
      ({ startSec, endSec, ...file }) =>
        file.filePath === filePath && startSec <= clip.inSec && clip.inSec < endSec,
    )
    const isHeard = ({ startSec }: NarrationLine) =>
      spans.some((span) => span.startSec <= startSec && startSec < span.endSec)
    const isOverMusic = part?.isOverMusic
    const lines = part ? mapSegmentsToTimeline(clip, part.segments).filter(isHeard) : []
    const isSpoken = isSound && (isOwn || (lines.length > 0 && !isOverMusic))
    const isUnknown = isSound && !isOwn && !part
    // The end of a part may be left out, for there is a limit.
    const heardUntil = Math.min(part?.endSec ?? clip.inSec, clip.outSec)
    const unheard = {
      startSec: clip.startSec + (heardUntil - clip.inSec) / clip.speed,
      endSec: clip.startSec + clip.durationSec,
    }
    return {
      lines: lines.map((line) => (isOverMusic ? { ...line, isOverMusic } : line)),
      unheard,
      spoken: isSpoken ? [clip.id] : [],
      unknown: isUnknown ? [clip.id] : [],
    }
  })
  return {
    lines: said.flatMap(({ lines }) => lines).sort((one, other) => one.startSec - other.startSec),
    spokenClipIds: said.flatMap(({ spoken }) => spoken),
    unknownClipIds: said.flatMap(({ unknown }) => unknown),
    unheard: said
      .map(({ unheard }) => unheard)
      .filter(({ startSec, endSec }) => endSec - startSec > WORTH_HEARING_SEC),
  }
}

/** One part after the other. What can't be heard now is tried again with the next request. */
async function hearAll(parts: FilePart[], signal: AbortSignal) {
  const heard = []
  for (const { filePath, ...part } of parts) {
    signal.throwIfAborted()
    try {
      heard.push({ filePath, ...part, ...(await hearSpeech(filePath, part, signal)) })
    } catch (error) {
      signal.throwIfAborted()
      logWarn(`[ai-assist] ${filePath} could not be heard: ${describeError(error)}`)
    }
  }
  return heard
}
