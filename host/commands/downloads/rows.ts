import { captureError } from '../../lib/telemetry/telemetry'
import { type Host, NOT_BUILT, type Rows } from '../room'
import { checkAssets, downloadAssets, downloadSttModel } from './assets'
import { sttLanguage } from './sttLanguage'

export function downloadRows({ folders, sender }: Host) {
  const { assetsDir } = folders
  const sendAssetProgress = sender('assets:download_progress')
  const sendSttProgress = sender('stt:download_progress')
  return {
    'assets:check': () => checkAssets(assetsDir),
    'assets:download': async () => {
      let last = { index: 0, count: 0 }
      try {
        await downloadAssets(assetsDir, (progress) => {
          last = progress
          sendAssetProgress(progress)
        })
      } catch (error) {
        const props = { file_index: last.index, file_count: last.count }
        captureError('assets_download_failed', error, props)
        throw error
      }
    },
    'stt:has_model': NOT_BUILT,
    'stt:download_model': async ({ language: given }) => {
      const language = sttLanguage(given)
      try {
        await downloadSttModel(assetsDir, language, sendSttProgress)
      } catch (error) {
        captureError('stt_model_download_failed', error, { language })
        throw error
      }
    },
  } satisfies Rows<'downloads'>
}
