import { VideoSample } from 'mediabunny'
import type { LargePicture, SmallPicture } from './shrinkPicture'

// Without a graphics card, a large picture takes 10 ms, in which the page could do nothing else.

addEventListener('message', ({ data }: MessageEvent<LargePicture>) => {
  const { id, frame, rotation, flip, width, height } = data
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D
  context.imageSmoothingQuality = 'medium'
  const sample = new VideoSample(frame, { timestamp: 0, rotation, flip })
  sample.draw(context, 0, 0, width, height)
  sample.close()
  const picture = canvas.transferToImageBitmap()
  postMessage({ id, picture } satisfies SmallPicture, { transfer: [picture] })
})
