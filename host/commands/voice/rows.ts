/*
 * Answers the page's voice requests: each row builds an Effect and hands it to `runForPage`.
 * Listening goes to `speech.ts` and works on a local file. Moving a file goes to `transfer.ts`,
 * and first awaits the voice store, which the transfer needs besides the request.
 */
import { sttLanguage } from '../../lib/sttLanguage'
import { asTask } from '../../services/TaskState'
import type { Host, Rows } from '../room'
import { analyzeRefAudio, transcribeCaptionSegments } from './speech'
import { downloadToFile, uploadToPresignedUrl } from './transfer'

export const voiceRows = ({ runForPage, voiceStore }: Host) =>
  ({
    'voice:analyze_ref': ({ filePath, language: given }) => {
      const language = sttLanguage(given)
      return runForPage(analyzeRefAudio({ filePath, language }))
    },
    'voice:transcribe_segments': ({ taskId, ...input }) => {
      const work = transcribeCaptionSegments(input)
      // Without a task id this is falsy and the bare work runs instead.
      const inTask = taskId && asTask(taskId, [], ({ untilCancelled }) => untilCancelled(work))
      return runForPage(inTask || work)
    },
    'voice:upload_file': async (upload) =>
      runForPage(uploadToPresignedUrl(upload, await voiceStore())),
    'voice:download_file': async (download) =>
      runForPage(downloadToFile(download, await voiceStore())),
  }) satisfies Rows<'voice'>
