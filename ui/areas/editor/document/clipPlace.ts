import { DESIGN_CANVAS, type EditorClip } from '../../../../common/editor'
import { croppedSize } from '../../../../common/editor/crop'

interface Size {
  width: number
  height: number
}

/** How large the picture of a clip is on the canvas, before it moves. */
export function drawnSize({ crop, transform }: EditorClip, asset: Size): Size {
  const { width, height } = croppedSize(asset.width, asset.height, crop)
  const [across, down] = [DESIGN_CANVAS.width / width, DESIGN_CANVAS.height / height]
  const fit = transform.fitMode === 'cover' ? Math.max(across, down) : Math.min(across, down)
  return { width: width * fit * transform.scale, height: height * fit * transform.scale }
}

/** Whether a clip leaves nothing to see of those below it, unless its file is transparent. */
export function coversCanvas(clip: EditorClip, asset: Size): boolean {
  const { x, y, rotation, opacity } = clip.transform
  const { width, height } = drawnSize(clip, asset)
  const isStill = !clip.motion && !clip.transition && !clip.exit && rotation === 0
  const isSolid = !clip.chroma && opacity >= 1 && clip.fadeInSec === 0 && clip.fadeOutSec === 0
  return (
    isStill &&
    isSolid &&
    width / 2 - Math.abs(x) >= DESIGN_CANVAS.width / 2 &&
    height / 2 - Math.abs(y) >= DESIGN_CANVAS.height / 2
  )
}
