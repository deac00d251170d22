import { VideoSample } from 'mediabunny'
import type { LargePicture, SmallPicture } from './shrinkPicture'

// Without a graphics card, a large picture takes 10 ms, in which the page could do nothing else.

/** Each new one would hold up the page until the browser has looked for a graphics card. */
const canvas = new OffscreenCanvas(1, 1)
const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D

addEventListener('message', ({ data }: MessageEvent<LargePicture>) => {
  const { id, frame, rotation, flip, width, height } = data
  if (canvas.width !== width) canvas.width = width
  if (canvas.height !== height) canvas.height = height
  context.imageSmoothingQuality = 'medium'
  const sample = new VideoSample(frame, { timestamp: 0, rotation, flip })
  sample.draw(context, 0, 0, width, height)
  sample.close()
  const picture = canvas.transferToImageBitmap()
  postMessage({ id, picture } satisfies SmallPicture, { transfer: [picture] })
})
