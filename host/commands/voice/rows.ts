import { sttLanguage } from '../../lib/sttLanguage'
import { type Host, NOT_BUILT, type Rows } from '../room'
import { analyzeRefAudio, transcribeCaptionSegments } from './speech'

export const voiceRows = ({ window, run }: Host) =>
  ({
    'voice:analyze_ref': ({ filePath, language: given }) => {
      const language = sttLanguage(given)
      return run(analyzeRefAudio({ filePath, language }), { signal: window.pageGone })
    },
    'voice:transcribe_segments': ({ filePath }) =>
      run(transcribeCaptionSegments({ filePath }), { signal: window.pageGone }),
    'voice:upload_file': NOT_BUILT,
    'voice:download_file': NOT_BUILT,
  }) satisfies Rows<'voice'>
