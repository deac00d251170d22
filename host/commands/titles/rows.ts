/*
 * Ties the title command to what the host offers: hidden pages to draw in, the trash, progress
 * messages and the running of effects. `capture` and `onProgress` are made once for each call of
 * `titleRows`, so renders share them.
 */
import { captureOverlayPng } from '../../overlay/captureOverlayPng'
import { rememberPictures } from '../../overlay/rememberPictures'
import type { Host, Rows } from '../room'
import { renderThumbnailOverlay } from './thumbnailOverlay'

export function titleRows({ desktop, hiddenPages, runForPage, runToEnd, sender }: Host) {
  const onProgress = sender('ffmpeg:progress')
  const capture = rememberPictures((overlay, signal) =>
    runToEnd(captureOverlayPng(hiddenPages, overlay), { signal }),
  )
  return {
    render_thumbnail_overlay: ({ taskId, input }) => {
      const helpers = { capture, trash: desktop.trash, onProgress }
      return runForPage(renderThumbnailOverlay(taskId, input, helpers))
    },
  } satisfies Rows<'titles'>
}
