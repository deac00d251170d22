/*
 * Binds the page's two TikTok download requests to their effects; a start runs through
 * `runForPage`, a cancellation through `runToEnd`.
 */
import type { Host, Rows } from '../room'
import { cancelDownload, downloadVideo } from './download'

export function downloaderRows({ runForPage, runToEnd, sender }: Host) {
  const tell = sender('tiktok:download_progress')
  return {
    'tiktok:download_start': (request) => runForPage(downloadVideo(request, tell)),
    'tiktok:download_cancel': (job) => runToEnd(cancelDownload(job)),
  } satisfies Rows<'downloader'>
}
