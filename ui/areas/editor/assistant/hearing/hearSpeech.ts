import type { CaptionSegment, SpeechSpan } from '../../../../../common/speech'
import {
  invokeCancelTask,
  invokeFsStat,
  invokeVoiceTranscribeSegments,
} from '../../../../client/ipcClient'
import { inBackground } from '../../../../client/logging'

interface Transcript {
  part: SpeechSpan
  segments: CaptionSegment[]
}

/** What was heard in files since the application started, by their paths and when they were changed. */
const narrationTranscriptCache = new Map<string, Transcript[]>()

/** What is said in a part of a file. Listening takes long, so nothing is listened to twice. */
export async function hearSpeech(
  filePath: string,
  part: SpeechSpan,
  signal: AbortSignal,
): Promise<CaptionSegment[]> {
  const { mtime } = await invokeFsStat(filePath)
  const file = `${mtime} ${filePath}`
  const known = narrationTranscriptCache.get(file) ?? []
  const holds = ({ startSec, endSec }: SpeechSpan) =>
    startSec <= part.startSec && part.endSec <= endSec
  const found = known.find((transcript) => holds(transcript.part))
  if (found) return found.segments

  signal.throwIfAborted()
  const taskId = crypto.randomUUID()
  const cancel = () => inBackground(invokeCancelTask(taskId))
  signal.addEventListener('abort', cancel)
  try {
    const { segments } = await invokeVoiceTranscribeSegments({ filePath, part, taskId })
    const latest = narrationTranscriptCache.get(file) ?? []
    narrationTranscriptCache.set(file, [...latest, { part, segments }])
    return segments
  } finally {
    signal.removeEventListener('abort', cancel)
  }
}
