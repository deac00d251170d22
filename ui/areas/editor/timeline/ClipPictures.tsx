import type { EditorClip } from '../../../../common/editor'
import { usePhoto } from '../../../media/photos'
import { useVideoFrames } from '../../../media/videoFrames'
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
  const { kind, filePath, fault } = asset
  if (!filePath) return null
  return (
    <div className="absolute inset-0 in-data-hidden:opacity-35">
      {kind === 'image' ? (
        !fault && <Photo path={filePath} />
      ) : clip.freeze ? (
        <FrozenFrame path={filePath} sec={clip.freeze.sourceSec} />
      ) : (
        <FrameStrip path={filePath} size={asset} part={clip} height={height} />
      )}
    </div>
  )
}

function Photo({ path }: { path: string }) {
  const photo = usePhoto(path)
  return (
    <>
      <img {...photo} alt="" hidden /* a background doesn't tell that it can't be shown */ />
      {photo.src && <Repeated picture={photo.src} />}
    </>
  )
}

/** Frames of this length are as good as the one that is meant. */
const STEP_SEC = 0.125

function FrozenFrame({ path, sec }: { path: string; sec: number }) {
  const index = Math.floor(sec / STEP_SEC)
  const frame = { step: STEP_SEC, first: index, end: index + 1, seen: index }
  const [picture] = useVideoFrames(path, frame)
  return picture && <Repeated picture={picture} />
}

const Repeated = ({ picture }: { picture: string }) => (
  <div
    className="size-full bg-contain"
    style={{ backgroundImage: `url(${JSON.stringify(picture)})` }}
  />
)
