import { extensionOf } from '../../../../kit/format'
import { loadPhoto } from '../../../../media/photos'
import type { EditorAsset } from '../../document/editorDocument'
import type { PictureSize } from './shrinkPicture'

/** In pixels. A browser draws nothing that is much larger. */
const LARGEST_EDGE = 8192

/** How many pixels a picture needs that is drawn so many times as large as its file. Only drawings have ever more. */
export function pictureSize({ width, height, name }: EditorAsset, scale: number): PictureSize {
  const isDrawing = extensionOf(name) === 'svg'
  const most = isDrawing ? LARGEST_EDGE / Math.max(width, height) : 1
  const [across = 1, down = 1] = [width, height].map((side) =>
    Math.max(1, Math.round(side * Math.min(most, scale))),
  )
  return { width: across, height: down }
}

/** A photo in the size in which it is drawn, for a large one takes 50 MB. */
export async function openPhoto(path: string, size: PictureSize): Promise<ImageBitmap> {
  const photo = await loadPhoto(path)
  await photo.decode() // else drawing does it, and holds up the page
  return drawPhoto(photo, size).transferToImageBitmap()
}

/** Not by `createImageBitmap`, which leaves drawings empty that have no size of their own. */
export function drawPhoto(
  photo: HTMLImageElement,
  { width, height }: PictureSize,
): OffscreenCanvas {
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D
  context.imageSmoothingQuality = 'high'
  context.drawImage(photo, 0, 0, width, height)
  return canvas
}
