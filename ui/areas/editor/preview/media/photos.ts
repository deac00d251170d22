import { mediaUrl } from '../../../../kit/localFiles'
import type { PictureSize } from './shrinkPicture'

/** A photo in the size in which it is drawn, for a large one takes 50 MB. */
export async function openPhoto(path: string, size: PictureSize): Promise<ImageBitmap> {
  const photo = new Image()
  photo.src = mediaUrl(path)
  await photo.decode()
  return createImageBitmap(photo, {
    resizeWidth: size.width,
    resizeHeight: size.height,
    resizeQuality: 'high',
  })
}
