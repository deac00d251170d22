/*
 * Connects the page's requests about assets, speech models and public models to the effects that
 * do the work, and sends progress back over a channel for each of the three. The two asset and
 * speech downloads run through `runToEnd` and report their failures to telemetry, while a public
 * model is fetched as a task that can be cancelled by its `taskId`. Questions about an unknown
 * speech language are answered with false, without asking the session.
 */
import { Effect } from 'effect'
import { checkAssets, downloadAssets, downloadSttModel } from '../../lib/assets/assets'
import { publicModelState } from '../../lib/assets/publicModels'
import { isSttLanguage, sttLanguage } from '../../lib/sttLanguage'
import { captureError } from '../../lib/telemetry/telemetry'
import { SttSession } from '../../services/SttSession'
import { asTask } from '../../services/TaskState'
import type { Host, Rows } from '../room'
import { fetchPublicModel, readTerms } from './fetchPublicModel'

export function downloadRows({ runForPage, runToEnd, folders, sender }: Host) {
  const sendAssetProgress = sender('assets:download_progress')
  const sendSttProgress = sender('stt:download_progress')
  const sendModelProgress = sender('models:progress')
  return {
    'assets:check': () => checkAssets(folders),
    'assets:download': () => {
      // Remembers the latest progress for the report; a download that fails before any progress is
      // reported as file 0 of 0.
      let last = { index: 0, count: 0 }
      const download = downloadAssets(folders, (progress) => {
        last = progress
        sendAssetProgress(progress)
      })
      const report = (error: Error) => {
        const props = { file_index: last.index, file_count: last.count }
        return Effect.sync(() => captureError('assets_download_failed', error, props))
      }
      // `tapError` only looks on: the page still gets the same error after it is captured.
      return runToEnd(Effect.tapError(download, report))
    },
    'stt:has_model': ({ language }) =>
      isSttLanguage(language) && runForPage(SttSession.useSync((stt) => stt.hasModel(language))),
    'stt:knows_words': ({ language }) =>
      isSttLanguage(language) && runForPage(SttSession.use((stt) => stt.knowsWords(language))),
    'stt:download_model': ({ language: given }) => {
      // From here the download and its report use the same checked language.
      const language = sttLanguage(given)
      const report = (error: Error) =>
        Effect.sync(() => captureError('stt_model_download_failed', error, { language }))
      return runToEnd(
        downloadSttModel(folders, language, sendSttProgress).pipe(Effect.tapError(report)),
      )
    },
    'models:state': ({ model }) => publicModelState(folders, model),
    'models:terms': ({ model }) => runForPage(readTerms(folders, model)),
    'models:fetch': ({ model, taskId }) =>
      runForPage(
        asTask(taskId, [], ({ untilCancelled }) =>
          untilCancelled(fetchPublicModel(folders, model, sendModelProgress)),
        ),
      ),
  } satisfies Rows<'downloads'>
}
