import { sttLanguage } from '../../lib/sttLanguage'
import type { Host, Rows } from '../room'
import { analyzeRefAudio, transcribeCaptionSegments } from './speech'
import { downloadToFile, uploadToPresignedUrl } from './transfer'

export const voiceRows = ({ window, run, voiceStore }: Host) =>
  ({
    'voice:analyze_ref': ({ filePath, language: given }) => {
      const language = sttLanguage(given)
      return run(analyzeRefAudio({ filePath, language }), { signal: window.pageGone })
    },
    'voice:transcribe_segments': ({ filePath }) =>
      run(transcribeCaptionSegments({ filePath }), { signal: window.pageGone }),
    'voice:upload_file': async (upload) =>
      run(uploadToPresignedUrl(upload, await voiceStore()), { signal: window.pageGone }),
    'voice:download_file': async (download) =>
      run(downloadToFile(download, await voiceStore()), { signal: window.pageGone }),
  }) satisfies Rows<'voice'>
