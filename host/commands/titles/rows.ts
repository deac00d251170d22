import { isToCome, knownTemplate } from '../../../common/titles'
import { NotBuiltError } from '../../lib/errors'
import { captureOverlayPng } from '../../overlay/captureOverlayPng'
import { rememberPictures } from '../../overlay/rememberPictures'
import type { Host, Rows } from '../room'
import { renderThumbnailOverlay } from './thumbnailOverlay'

export function titleRows({ desktop, hiddenPages, runForPage, runToEnd, sender }: Host) {
  const onProgress = sender('ffmpeg:progress')
  const capture = rememberPictures(async (overlay, signal) => {
    const { template } = overlay
    if (isToCome(knownTemplate(template))) {
      throw new NotBuiltError({ message: `Titles of the kind "${template}" can't be drawn yet.` })
    }
    return runToEnd(captureOverlayPng(hiddenPages, overlay), { signal })
  })
  return {
    render_thumbnail_overlay: ({ taskId, input }) => {
      const helpers = { capture, trash: desktop.trash, onProgress }
      return runForPage(renderThumbnailOverlay(taskId, input, helpers))
    },
  } satisfies Rows<'titles'>
}
