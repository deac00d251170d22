import type { WantedPhoto } from '../../../../common/editor'
import { loadPhoto } from '../../../media/photos'
import type { EditorDocument } from '../document/editorDocument'
import { drawPhoto, pictureSize } from '../preview/media/photos'

/** Draws a photo as the preview shows it, for FFmpeg reads some in another way, or not at all. */
export async function exportedPhoto(
  { assets }: EditorDocument,
  { path, width }: WantedPhoto,
): Promise<Uint8Array> {
  const asset = assets.find(({ filePath }) => filePath === path)
  if (!asset) throw new Error(`The video doesn't show ${path}`)
  const canvas = drawPhoto(await loadPhoto(path), pictureSize(asset, width / asset.width))
  return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())
}
