import {
  DEFAULT_CLIP_TRANSFORM,
  type EditorClip,
  type EditorTrack,
  type ShapeSpec,
  type TextSpec,
} from '../../../../common/editor'
import { TEXT_FONT_STACK } from '../../../timeline/text/videoFont'
import { withNewClips } from './clipList'
import { endOf, SAME_SEC } from './clipTimes'
import type { EditorDocument } from './editorDocument'
import { nextTrack, placeOn } from './tracks'

export const DEFAULT_TEXT_SPEC: TextSpec = {
  ...{ content: 'Nhập nội dung', fontFamily: TEXT_FONT_STACK, fontSize: 96, fontWeight: 900 },
  ...{ color: '#ffffff', align: 'center', background: null, stroke: '#000000' },
}

export const OVERLAY_SEC = 4

type Overlay = Pick<EditorClip, 'trackId' | 'startSec' | 'durationSec'> &
  Partial<Pick<EditorClip, 'text' | 'shape' | 'karaoke' | 'transition' | 'exit'>>

/** A text or a shape, so many pixels below the middle. */
export const makeOverlayClip = (overlay: Overlay, offsetY = 0): EditorClip => ({
  ...{ id: crypto.randomUUID(), assetId: '', inSec: 0, outSec: overlay.durationSec },
  transform: { ...DEFAULT_CLIP_TRANSFORM, y: offsetY },
  ...{ volume: 1, speed: 1, fadeInSec: 0, fadeOutSec: 0 },
  ...overlay,
})

/** Clips that only touch don't overlap. */
export const laneHasOverlap = (
  clips: EditorClip[],
  trackId: string,
  span: Pick<EditorClip, 'startSec' | 'durationSec'>,
  exceptId?: string,
): boolean =>
  clips.some(
    (clip) =>
      clip.trackId === trackId &&
      clip.id !== exceptId &&
      clip.startSec < endOf(span) - SAME_SEC &&
      endOf(clip) > span.startSec + SAME_SEC,
  )

/** The topmost lane that isn't locked, or a new one above where that has no room. */
export function pickOverlayLane(
  { tracks, clips }: Pick<EditorDocument, 'tracks' | 'clips'>,
  span: Pick<EditorClip, 'startSec' | 'durationSec'>,
): { tracks: EditorTrack[]; trackId: string } {
  const place = placeOn(tracks, 'visual')
  if (!laneHasOverlap(clips, place.trackId, span)) return place
  const added = nextTrack(tracks, 'visual')
  return { tracks: [added, ...tracks], trackId: added.id }
}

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
