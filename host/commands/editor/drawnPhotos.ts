import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { Effect } from 'effect'
import type { ExportClip, WantedPhoto } from '../../../common/editor'
import { headOf, isPlainPhoto } from '../../lib/media/photoHead'
import { orFallback, tryIo } from '../../lib/tryIo'

/** Has the page draw a photo as it shows it, and answers a PNG. */
export type DrawPhoto = (photo: WantedPhoto) => Promise<Uint8Array>

/** The page has to do other things meanwhile. */
const AT_ONCE = 2

/**
 * The same clips, but those of photos that FFmpeg doesn't read as the page does show what that has drawn. What the page
 * can't draw is left to FFmpeg, which tells what is wrong with it.
 */
export const withDrawnPhotos = Effect.fnUntraced(function* (
  clips: ExportClip[],
  scratch: string,
  draw: DrawPhoto,
) {
  const photos = [...widthsOf(clips)].map(([path, width], index) => ({
    path,
    width,
    drawn: join(scratch, `drawn-${index}`),
  }))
  const drawn = yield* Effect.forEach(
    photos,
    Effect.fnUntraced(
      function* ({ path, width, drawn }) {
        if (isPlainPhoto(yield* headOf(path))) return []
        const png = yield* Effect.promise(() => draw({ path, width }))
        yield* tryIo(() => writeFile(drawn, png))
        return [[path, drawn] as const]
      },
      orFallback('editor:draw_photo', []),
    ),
    { concurrency: AT_ONCE },
  )
  const files = new Map(drawn.flat())
  return clips.map((clip) => ({
    ...clip,
    input_path: files.get(clip.input_path) ?? clip.input_path,
  }))
})

/** How wide each photo has to be, with what is cropped of it, for the clip that shows it largest. */
function widthsOf(clips: ExportClip[]) {
  const widths = new Map<string, number>()
  for (const { kind, input_path, visual } of clips) {
    if (kind !== 'image' || !input_path || !visual) continue
    const width = visual.draw_w / (visual.crop?.width ?? 1)
    widths.set(input_path, Math.max(width, widths.get(input_path) ?? 0))
  }
  return widths
}
