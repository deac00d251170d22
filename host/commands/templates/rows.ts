/*
 * Ties the request for a rendered title to this host: hidden pages draw the layers, and progress
 * goes back to the sender. The signal lets a cancel reach a drawing under way.
 */
import { captureOverlayPng } from '../../overlay/captureOverlayPng'
import type { Host, Rows } from '../room'
import { type Capture, renderThumbnailOverlay } from './thumbnailOverlay'

export function templateRows({ hiddenPages, run, sender }: Host) {
  const sendProgress = sender('ffmpeg:progress')
  const capture: Capture = (overlay, signal) =>
    run(captureOverlayPng(hiddenPages, overlay), { signal })
  return {
    render_thumbnail_overlay: ({ taskId, input }) =>
      run(renderThumbnailOverlay(taskId, input, sendProgress, capture)),
  } satisfies Rows<'templates'>
}
