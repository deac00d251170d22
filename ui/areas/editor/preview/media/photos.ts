import { mediaUrl } from '../../../../kit/localFiles'
import type { Picture, PictureSize } from './clipPictures'

/** A photo in the size in which it is drawn, for a large one takes 50 MB. */
export async function openPhoto(path: string, size: PictureSize): Promise<Picture> {
  const photo = new Image()
  photo.src = mediaUrl(path)
  await photo.decode()
  const image = await createImageBitmap(photo, {
    resizeWidth: size.width,
    resizeHeight: size.height,
    resizeQuality: 'high',
  })
  return { ...size, image }
}
