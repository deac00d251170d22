/*
 * Turns the document into one compact row per clip, the form in which the assistant learns of the
 * timeline. Facts that don't apply and values at their default are left out of a row, so a missing
 * scale or volume means 1. `featuresOf` adds a short list of what a clip already has.
 */
import type { EditorClip } from '../../../../../common/editor'
import type { AiTimelineRow } from '../../../../../common/editor/aiTimeline'
import { isFullCrop } from '../../../../../common/editor/crop'
import { isNeutralGrade } from '../../../../../common/editor/looks'
import {
  clipKind,
  type EditorDocument,
  findAsset,
  isTimedAsset,
} from '../../document/editorDocument'
import { laneLabels } from '../../document/tracks'

/**
 * A text of 500 characters gives a label of 40 and, as it is longer than its label, a `text` of
 * 400. One of 30 is told by the label alone.
 */
const LONGEST_LABEL = 40
/** Whoever pastes a whole page doesn't mean it to fill each prompt. */
export const LONGEST_TEXT_TOLD = 400

/**
 * Two decimals: 3.14159 becomes 314.159, then 314, then 3.14.
 */
const rounded = (sec: number) => Math.round(sec * 100) / 100

/** All clips, as the assistant is told of them. */
export function aiTimelineRows(document: EditorDocument): AiTimelineRow[] {
  const labels = laneLabels(document.tracks)
  return document.clips.map((clip) => {
    const { text, transform } = clip
    const asset = findAsset(document, clip.assetId)
    const label = clip.shape ? 'hình khối' : (asset?.name ?? 'clip')
    const { width, height, durationSec: sourceSec = 0, kind } = asset ?? {}
    // A clip without features gives an empty list, and then the row has no `has` at all.
    const has = featuresOf(clip)
    return {
      id: clip.id,
      kind: clipKind(document, clip),
      speed: clip.speed,
      label: text ? text.content.slice(0, LONGEST_LABEL) : label,
      track: labels.get(clip.trackId) ?? 'V1',
      startSec: rounded(clip.startSec),
      durationSec: rounded(clip.durationSec),
      ...(asset && kind !== 'audio' && { width, height }),
      ...(isTimedAsset(asset) && {
        inSec: rounded(clip.inSec),
        outSec: rounded(clip.outSec),
        sourceSec: rounded(sourceSec),
      }),
      ...(has && { has }),
      ...(transform.scale !== 1 && { scale: transform.scale }),
      ...(clip.volume !== 1 && { volume: clip.volume }),
      ...(text && { look: { color: text.color, sizePx: text.fontSize, y: transform.y } }),
      ...(text &&
        text.content.length > LONGEST_LABEL && { text: text.content.slice(0, LONGEST_TEXT_TOLD) }),
    }
  })
}

function featuresOf(clip: EditorClip) {
  const { color, crop, audioFx } = clip
  // Values count by being truthy, whatever they hold. A neutral grade and a full crop are stored
  // but change nothing, so they count as absent.
  const features: Record<string, unknown> = {
    color: color && !isNeutralGrade(color),
    motion: clip.motion,
    effect: clip.fx,
    transition: clip.transition,
    exit: clip.exit,
    chroma: clip.chroma,
    crop: crop && !isFullCrop(crop),
    freeze: clip.freeze,
    reverse: clip.reverse,
    fitCover: clip.transform.fitMode === 'cover',
    muted: clip.silent,
    audioFx: audioFx && Object.values(audioFx).some(Boolean),
    fade: clip.fadeInSec > 0 || clip.fadeOutSec > 0,
    quiet: clip.volume < 1,
  }
  // A graded clip at volume 0.5 gives `color,quiet`.
  return Object.keys(features)
    .filter((name) => features[name])
    .join(',')
}
