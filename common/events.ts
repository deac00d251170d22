import type { AssetProgress } from './assets'
import type { DownloadProgress } from './downloader'
import type { DriveCallback, DriveDownloadProgress, DriveUploadProgress } from './drive'
import type { EditorExportProgress, WantedPhoto } from './editor'
import type { FfmpegProgress, ViewingCopy } from './media'
import type { PushPayload } from './notifications'
import type { PublicModelProgress } from './publicModels'
import type { UploadProgress } from './tiktok'
import type { BatchRenderProgress, NormalizeBatchProgress } from './videos'

/** What the host tells the page unasked, by event channel. */
export interface HostEvents {
  'ffmpeg:progress': FfmpegProgress
  'ffmpeg:batch-progress': BatchRenderProgress
  'ffmpeg:normalize-batch-progress': NormalizeBatchProgress
  'media:copy': ViewingCopy
  'editor:export_progress': EditorExportProgress
  /** Its handler answers a PNG. */
  'editor:draw_photo': WantedPhoto
  'assets:download_progress': AssetProgress
  'stt:download_progress': AssetProgress
  'models:progress': PublicModelProgress
  'drive:upload-progress': DriveUploadProgress
  'drive:download-progress': DriveDownloadProgress
  'tiktok:upload_progress': UploadProgress
  'tiktok:download_progress': DownloadProgress
  'win:resized': undefined
  /** The application ends as soon as the promises of this event's handlers are settled. */
  'app:quitting': undefined
  /** The page may have to end. Its handler saves what it can, and answers what would still be lost. */
  'page:ending': undefined
  /** Another page works in its place. */
  'page:replaced': undefined
  'drive:callback': DriveCallback
  /** Of an update, in bytes; `total` is null when the answer names no length. */
  'updater:download_progress': { received: number; total: number | null }
  'updater:install-error': 'network'
  'push:received': PushPayload
  /** The user clicked the notification. */
  'push:open': PushPayload
}
