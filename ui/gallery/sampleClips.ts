/*
 * Films still pictures into short WebM clips in the browser and enters them in `hostState.files`,
 * where the fake host's `mediaUrl` and `stat` find them. Each path gets a clip of its own, filmed
 * one after the other.
 */
import { BufferTarget, CanvasSource, Output, WebMOutputFormat } from 'mediabunny'
import { hostState } from './fakeHost'
import { sampleThumbnail } from './sampleThumbnail'

const SIZE = { width: 360, height: 640 }
const SECONDS = 3

/** Puts a real video of a few seconds at each path. */
export async function makeSampleClips(paths: string[]): Promise<true> {
  for (const [index, path] of paths.entries()) {
    const clip = new Blob([await filmPicture(sampleThumbnail(index))], { type: 'video/webm' })
    hostState.files.set(path, { url: URL.createObjectURL(clip), size: clip.size })
  }
  return true
}

async function filmPicture(url: string) {
  const picture = Object.assign(new Image(), { src: url })
  // A picture that hasn't loaded yet would be drawn as nothing.
  await picture.decode()
  const canvas = Object.assign(document.createElement('canvas'), SIZE)
  const context = canvas.getContext('2d') as CanvasRenderingContext2D
  const target = new BufferTarget()
  const output = new Output({ format: new WebMOutputFormat(), target })
  const film = new CanvasSource(canvas, { codec: 'vp8', bitrate: 500_000 })
  output.addVideoTrack(film)
  await output.start()
  // Six frames of half a second, from 0 to 2.5, fill the three seconds. The scale grows from 1 to
  // 1.25, a zoom away from the top left corner.
  for (let second = 0; second < SECONDS; second += 0.5) {
    context.drawImage(
      picture,
      0,
      0,
      SIZE.width * (1 + second / 10),
      SIZE.height * (1 + second / 10),
    )
    await film.add(second, 0.5)
  }
  await output.finalize()
  return target.buffer as ArrayBuffer
}
