import {
  DEFAULT_CLIP_TRANSFORM,
  type EditorClip,
  type ShapeSpec,
  type TextSpec,
} from '../../../../common/editor'
import { TEXT_FONT_STACK } from '../../../timeline/text/videoFont'
import { withNewClips } from './clipList'
import { endOf, isPlayheadAt } from './clipTimes'
import { CLIP_MIN_SEC, trimClipEdge } from './cutClips'
import { changeClip, type EditorDocument, isLocked, isOverlay } from './editorDocument'
import { videoEndSec } from './shownClips'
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

/**
 * When a text or a shape is seen that is added at the playhead: once the video has played to its end, during its last
 * seconds. Behind them it would be alone on black. Where there are only texts anyway, they follow each other.
 */
export function spanAtPlayhead(document: EditorDocument, sec: number, durationSec = OVERLAY_SEC) {
  const end = videoEndSec(document)
  const isAtEnd = end > 0 && isPlayheadAt(sec, end)
  if (!isAtEnd || document.clips.every(isOverlay)) return { startSec: sec, durationSec }
  const length = Math.min(durationSec, end)
  return { startSec: end - length, durationSec: length }
}

type Span = ReturnType<typeof spanAtPlayhead>

function addOverlay(
  document: EditorDocument,
  span: Span,
  own: { text: TextSpec } | { shape: ShapeSpec },
  offsetY?: number,
) {
  const { tracks, trackId } = pickOverlayLane(document, span)
  return withNewClips({ ...document, tracks }, [
    makeOverlayClip({ ...span, trackId, ...own }, offsetY),
  ])
}

export const addText = (
  document: EditorDocument,
  sec: number,
  text = DEFAULT_TEXT_SPEC,
  offsetY = 0,
): EditorDocument => addOverlay(document, spanAtPlayhead(document, sec), { text }, offsetY)

/**
 * Adds a text that takes turns with those in its place, for nobody could read both: the one before ends where it begins,
 * and it ends where the next one begins.
 */
export function addSubtitle(
  document: EditorDocument,
  sec: number,
  text = DEFAULT_TEXT_SPEC,
  offsetY = 0,
): EditorDocument {
  const { startSec, durationSec } = spanAtPlayhead(document, sec)
  if (startSec !== sec) return addText(document, sec, text, offsetY)
  const isInPlace = ({ text, transform: { x, y } }: EditorClip) => text && x === 0 && y === offsetY
  const others = document.clips.filter((clip) => isInPlace(clip) && !isLocked(document, clip))
  const next = others.map((clip) => clip.startSec - sec).filter((wait) => wait >= CLIP_MIN_SEC)
  const shortened = others
    .filter((clip) => clip.startSec + CLIP_MIN_SEC <= sec && sec < endOf(clip))
    .reduce(
      (all, { id }) => changeClip(all, id, (clip) => trimClipEdge(all, clip, 'end', sec)),
      document,
    )
  const span = { startSec, durationSec: Math.min(durationSec, ...next) }
  return addOverlay(shortened, span, { text }, offsetY)
}

export const addShape = (document: EditorDocument, sec: number, shape: ShapeSpec): EditorDocument =>
  addOverlay(document, spanAtPlayhead(document, sec), { shape })
