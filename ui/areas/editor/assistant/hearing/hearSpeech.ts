import type { SpeechSpan, Transcript } from '../../../../../common/speech'
import {
  invokeCancelTask,
  invokeFsStat,
  invokeVoiceTranscribeSegments,
} from '../../../../client/ipcClient'
import { inBackground } from '../../../../client/logging'

/** What was heard in files since the application started, by their paths and when they were changed. */
const narrationTranscriptCache = new Map<string, (Transcript & { part: SpeechSpan })[]>()

/** What is said in a part of a file. Listening takes long, so nothing is listened to twice. */
export async function hearSpeech(
  filePath: string,
  part: SpeechSpan,
  signal: AbortSignal,
): Promise<Transcript> {
  const { mtime } = await invokeFsStat(filePath)
  const file = `${mtime} ${filePath}`
  const known = narrationTranscriptCache.get(file) ?? []
  const holds = ({ startSec, endSec }: SpeechSpan) =>
    startSec <= part.startSec && part.endSec <= endSec
  const found = known.find((transcript) => holds(transcript.part))
  if (found) return found

  signal.throwIfAborted()
  const taskId = crypto.randomUUID()
  const cancel = () => inBackground(invokeCancelTask(taskId))
  signal.addEventListener('abort', cancel)
  try {
    const transcript = await invokeVoiceTranscribeSegments({ filePath, part, taskId })
    const latest = narrationTranscriptCache.get(file) ?? []
    narrationTranscriptCache.set(file, [...latest, { ...transcript, part }])
    return transcript
  } finally {
    signal.removeEventListener('abort', cancel)
  }
}
