import { DESIGN_CANVAS, type MediaKind, type SavedAsset } from '../../../../common/editor'
import { PHOTO_EXTENSIONS } from '../../../../common/media'
import { baseName, extensionOf } from '../../../kit/format'
import { MEDIA_EXTENSIONS } from '../../../media/mediaFiles'
import { loadPhoto } from '../../../media/photos'
import { faultOf, lookAtSound, lookAtVideo } from '../../../media/videoFiles'
import type { EditorAsset } from '../document/editorDocument'

/** In lower case, without the dot. */
export const EXTENSIONS: Record<MediaKind, readonly string[]> = {
  ...MEDIA_EXTENSIONS,
  image: PHOTO_EXTENSIONS.map((extension) => extension.slice(1)),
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

async function importFile(path: string): Promise<EditorAsset> {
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

const GROUP_MS = 500

/** In their order, and as a rule all at once. Photos of phones take a second each, so the first come before. */
export async function* importFiles(paths: string[]): AsyncGenerator<EditorAsset[]> {
  let known: EditorAsset[] = []
  let begun = Date.now()
  for (const [index, coming] of paths.map(importFile).entries()) {
    known.push(await coming)
    if (Date.now() - begun < GROUP_MS && index < paths.length - 1) continue
    yield known
    known = []
    begun = Date.now()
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
async function measurePicture(path: string): Promise<Measured> {
  const photo = await loadPhoto(path).catch(() => null)
  if (!photo) return { fault: await faultOf(path) }
  const { naturalWidth: width, naturalHeight: height } = photo
  return width > 0 && height > 0 ? { width, height } : {}
}
