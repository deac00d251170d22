import type { SpeechSpan } from '../../../../../common/speech'

/** For one request, so much of the files is listened to at most. */
const NARRATION_SOURCE_LIMIT_SEC = 180
/** Parts of a file that are as near to each other are listened to in one go. */
const NEAR_SEC = 1
export const WORTH_HEARING_SEC = 0.3

export interface FilePart extends SpeechSpan {
  filePath: string
}

/** What several clips play of a file is listened to once. */
export function partsToHear(
  clips: { filePath: string; clip: { inSec: number; outSec: number } }[],
): FilePart[] {
  const files = new Set(clips.map(({ filePath }) => filePath))
  let left = NARRATION_SOURCE_LIMIT_SEC
  const parts: FilePart[] = []
  for (const filePath of files) {
    const spans = clips
      .filter((played) => played.filePath === filePath)
      .map(({ clip }) => ({ startSec: clip.inSec, endSec: clip.outSec }))
      .sort((one, other) => one.startSec - other.startSec)
    for (const { startSec, endSec } of joined(spans)) {
      const length = Math.min(endSec - startSec, left)
      if (length < WORTH_HEARING_SEC) continue
      parts.push({ filePath, startSec, endSec: startSec + length })
      left -= length
    }
  }
  return parts
}

function joined(spans: SpeechSpan[]): SpeechSpan[] {
  const result: SpeechSpan[] = []
  for (const span of spans) {
    const last = result.at(-1)
    if (last && span.startSec <= last.endSec + NEAR_SEC) {
      last.endSec = Math.max(last.endSec, span.endSec)
    } else result.push({ ...span })
  }
  return result
}
