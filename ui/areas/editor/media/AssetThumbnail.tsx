/*
 * Picks what stands for a library file: an icon for audio and for files that can't be shown, a
 * lazily loaded thumbnail for video, and the picture itself for the rest.
 */
import { FileX, Music } from 'lucide-react'
import { LazyThumbnail } from '../../../media/LazyThumbnail'
import { usePhoto } from '../../../media/photos'
import type { EditorAsset } from '../document/editorDocument'

const ICON_CLASS = 'absolute inset-0 m-auto size-5 text-muted-foreground'

/** Fills its positioned parent with what a file shows. */
export function AssetThumbnail({ asset }: { asset: EditorAsset }) {
  const { kind, filePath, fault } = asset
  // Checked before the kind, since a file with a fault or without a path has nothing to load,
  // whatever it is.
  if (!filePath || fault) return <FileX className={ICON_CLASS} />
  if (kind === 'audio') return <Music className={ICON_CLASS} />
  if (kind === 'video') return <LazyThumbnail path={filePath} />
  return <Photo path={filePath} />
}

function Photo({ path }: { path: string }) {
  const photo = usePhoto(path)
  // Until there is a source nothing is drawn, and the parent's own background is seen.
  if (!photo.src) return null
  return (
    <img
      {...photo}
      alt=""
      loading="lazy"
      decoding="async"
      draggable={false}
      className="absolute inset-0 size-full object-cover"
    />
  )
}
