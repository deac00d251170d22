import type { Host, Rows } from '../room'
import { cancelDownload, downloadVideo } from './download'

export function downloaderRows({ window, run, sender }: Host) {
  const tell = sender('tiktok:download_progress')
  return {
    'tiktok:download_start': (request) =>
      run(downloadVideo(request, tell), { signal: window.pageGone }),
    'tiktok:download_cancel': (job) => run(cancelDownload(job)),
  } satisfies Rows<'downloader'>
}
