import {
  DEFAULT_CLIP_TRANSFORM,
  type EditorClip,
  type ShapeSpec,
  type TextSpec,
} from '../../../../common/editor'
import { TEXT_FONT_STACK } from '../../../timeline/text/videoFont'
import { withNewClips } from './clipList'
import type { EditorDocument } from './editorDocument'
import { pickOverlayLane } from './tracks'

export const DEFAULT_TEXT_SPEC: TextSpec = {
  content: 'Nhập nội dung',
  fontFamily: TEXT_FONT_STACK,
  fontSize: 96,
  fontWeight: 900,
  color: '#ffffff',
  align: 'center',
  background: null,
  stroke: '#000000',
}

export const OVERLAY_SEC = 4

type Overlay = Pick<EditorClip, 'trackId' | 'startSec' | 'durationSec'> &
  Partial<Pick<EditorClip, 'text' | 'shape' | 'karaoke' | 'transition' | 'exit'>>

/** A text or a shape, so many pixels below the middle. */
export const makeOverlayClip = (overlay: Overlay, offsetY = 0): EditorClip => ({
  id: crypto.randomUUID(),
  assetId: '',
  inSec: 0,
  outSec: overlay.durationSec,
  transform: { ...DEFAULT_CLIP_TRANSFORM, y: offsetY },
  volume: 1,
  speed: 1,
  fadeInSec: 0,
  fadeOutSec: 0,
  ...overlay,
})

function addOverlay(
  document: EditorDocument,
  startSec: number,
  own: { text: TextSpec } | { shape: ShapeSpec },
  offsetY?: number,
) {
  const span = { startSec, durationSec: OVERLAY_SEC }
  const { tracks, trackId } = pickOverlayLane(document, span)
  return withNewClips({ ...document, tracks }, [
    makeOverlayClip({ ...span, trackId, ...own }, offsetY),
  ])
}

export const addText = (
  document: EditorDocument,
  startSec: number,
  text = DEFAULT_TEXT_SPEC,
  offsetY = 0,
): EditorDocument => addOverlay(document, startSec, { text }, offsetY)

export const addShape = (
  document: EditorDocument,
  startSec: number,
  shape: ShapeSpec,
): EditorDocument => addOverlay(document, startSec, { shape })
