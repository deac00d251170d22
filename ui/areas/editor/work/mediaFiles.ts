import { DESIGN_CANVAS, type MediaKind, type SavedAsset } from '../../../../common/editor'
import { baseName, extensionOf } from '../../../kit/format'
import { mediaUrl } from '../../../kit/localFiles'
import { MEDIA_EXTENSIONS } from '../../../media/mediaFiles'
import { faultOf, lookAtSound, lookAtVideo } from '../../../media/videoFiles'
import type { EditorAsset } from '../document/editorDocument'

/** In lower case, without the dot. */
const EXTENSIONS: Record<MediaKind, readonly string[]> = {
  ...MEDIA_EXTENSIONS,
  image: ['png', 'jpg', 'jpeg', 'webp', 'gif', 'bmp'],
}

/** Of all that can be imported. */
export const IMPORTED_EXTENSIONS: readonly string[] = Object.values(EXTENSIONS).flat()

const kindOf = (path: string): MediaKind => {
  const extension = extensionOf(path)
  if (EXTENSIONS.image.includes(extension)) return 'image'
  return EXTENSIONS.audio.includes(extension) ? 'audio' : 'video'
}

/** How long a picture is seen at first, as is a file that can't be read yet. */
const USUAL_SEC = 5

export async function importFile(path: string): Promise<EditorAsset> {
  const kind = kindOf(path)
  return {
    id: crypto.randomUUID(),
    name: baseName(path),
    kind,
    filePath: path,
    ...usualMeasures(kind),
    ...(await measureFile(kind, path)),
  }
}

const NO_SIZE = { width: 0, height: 0 }

const usualMeasures = (kind: MediaKind) => ({
  durationSec: USUAL_SEC,
  ...(kind === 'audio' ? NO_SIZE : DESIGN_CANVAS),
})

/** Whether nothing may ever have been read of a file, for what was wrong isn't stored. Few others measure the same. */
export const isUnread = (asset: SavedAsset): boolean =>
  Object.entries(usualMeasures(asset.kind)).every(
    ([measure, usual]) => asset[measure as keyof SavedAsset] === usual,
  )

type Measured = Partial<Pick<EditorAsset, 'durationSec' | 'width' | 'height' | 'fault'>>

/** How long a file is and how large, or why it can't be used. */
export async function measureFile(kind: MediaKind, path: string): Promise<Measured> {
  if (kind === 'image') return measurePicture(path)
  const { durationSecs, ...look } = await (kind === 'audio' ? lookAtSound : lookAtVideo)(path)
  return durationSecs === undefined ? look : { ...look, durationSec: durationSecs }
}

/** The page knows how a photo was held. */
function measurePicture(path: string): Promise<Measured> {
  const image = new Image()
  return new Promise((resolve) => {
    image.onload = () => {
      const { naturalWidth: width, naturalHeight: height } = image
      resolve(width > 0 && height > 0 ? { width, height } : {})
    }
    image.onerror = () => resolve(faultOf(path).then((fault) => ({ fault })))
    image.src = mediaUrl(path)
  })
}
