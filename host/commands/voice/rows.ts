import { sttLanguage } from '../../lib/sttLanguage'
import type { Host, Rows } from '../room'
import { analyzeRefAudio, transcribeCaptionSegments } from './speech'
import { downloadToFile, uploadToPresignedUrl } from './transfer'

export const voiceRows = ({ run, voiceStore }: Host) =>
  ({
    'voice:analyze_ref': ({ filePath, language: given }) => {
      const language = sttLanguage(given)
      return run(analyzeRefAudio({ filePath, language }))
    },
    'voice:transcribe_segments': ({ filePath }) => run(transcribeCaptionSegments({ filePath })),
    'voice:upload_file': async (upload) => run(uploadToPresignedUrl(upload, await voiceStore())),
    'voice:download_file': async (download) => run(downloadToFile(download, await voiceStore())),
  }) satisfies Rows<'voice'>
