import type { EditorClip } from '../../../../common/editor'
import { mediaUrl } from '../../../kit/localFiles'
import { LazyThumbnail } from '../../../media/LazyThumbnail'
import { FrameStrip } from '../../../timeline/FrameStrip'
import type { EditorAsset } from '../document/editorDocument'

interface ClipPicturesProps {
  clip: EditorClip
  asset: EditorAsset
  /** In pixels. */
  height: number
}

/** What is seen of a file while the clip lasts. */
export function ClipPictures({ clip, asset, height }: ClipPicturesProps) {
  const { kind, filePath, width, height: assetHeight } = asset
  if (!filePath) return null
  if (kind === 'image') {
    const backgroundImage = `url(${JSON.stringify(mediaUrl(filePath))})`
    return <div className="absolute inset-0 bg-contain" style={{ backgroundImage }} />
  }
  if (clip.freeze) {
    return (
      <div className="absolute inset-y-0" style={{ aspectRatio: `${width} / ${assetHeight}` }}>
        <LazyThumbnail path={filePath} moment={clip.freeze.sourceSec} />
      </div>
    )
  }
  return (
    <div className="absolute inset-0">
      <FrameStrip path={filePath} size={asset} part={clip} height={height} />
    </div>
  )
}
