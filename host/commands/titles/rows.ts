import { isToCome, knownTemplate } from '../../../common/titles'
import { NotBuiltError } from '../../lib/errors'
import { captureOverlayPng } from '../../overlay/captureOverlayPng'
import { rememberPictures } from '../../overlay/rememberPictures'
import type { Host, Rows } from '../room'
import { renderThumbnailOverlay } from './thumbnailOverlay'

export function titleRows({ hiddenPages, run, sender }: Host) {
  const sendProgress = sender('ffmpeg:progress')
  const capture = rememberPictures(async (overlay, signal) => {
    const { template } = overlay
    if (isToCome(knownTemplate(template))) {
      throw new NotBuiltError({ message: `Titles of the kind "${template}" can't be drawn yet.` })
    }
    return run(captureOverlayPng(hiddenPages, overlay), { signal })
  })
  return {
    render_thumbnail_overlay: ({ taskId, input }) =>
      run(renderThumbnailOverlay(taskId, input, sendProgress, capture)),
  } satisfies Rows<'titles'>
}
