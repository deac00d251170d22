/*
 * Answers the page's requests about Drive transfers: a handler builds an effect, runs it with
 * `runForPage` and passes a failure through `withReason`, which adds a reason where one is known.
 * Uploads and downloads wait for `google()` before they are built, and report their progress on
 * separate channels while the request is still open.
 */
import type { Host, Rows } from '../room'
import { downloadFromDrive } from './download'
import { driveSourceKey } from './driveSourceKey'
import { uploadToDrive } from './upload'
import { withReason } from './withReason'

export function driveRows({ runForPage, folders, google, sender }: Host) {
  const sendUploadProgress = sender('drive:upload-progress')
  const sendDownloadProgress = sender('drive:download-progress')
  return {
    'drive:upload_file': async ({ sessionUri, filePath }) => {
      // Uploads share one channel, so the path goes along to tell them apart.
      const onProgress = (uploaded: number, total: number) =>
        sendUploadProgress({ filePath, uploaded, total })
      const upload = uploadToDrive({ sessionUri, filePath, onProgress }, await google())
      return runForPage(upload).catch(withReason)
    },
    'drive:source_key': ({ filePath }) => runForPage(driveSourceKey(filePath)).catch(withReason),
    'drive:download_file': async ({ fileId, fileName, accessToken, bytes }) => {
      const onProgress = (received: number, total: number | null) =>
        sendDownloadProgress({ fileId, received, total })
      const wanted = { fileId, fileName, accessToken, bytes, onProgress }
      const download = downloadFromDrive(wanted, await google(), folders.appDataDir)
      return runForPage(download).catch(withReason)
    },
  } satisfies Rows<'drive'>
}
