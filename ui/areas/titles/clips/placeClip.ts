import { DESIGN_CANVAS } from '../../../../common/editor'
import { type FreeformLayer, layerTiming } from '../../../../common/titles/freeformConfig'
import { FREE_FOR_TEXT, measureTextSpec } from '../../../timeline/text/drawText'
import { areaOf, type Rect } from '../design/arrangeTitle'
import { isFreeform, type TitleConfig } from '../work/titleTemplates'
import { spanOfFixed } from './fixedSpan'
import { type ClipTimes, isClipVisible, type TextClip, textSpecOf } from './textClip'
import { isInUsualPlace } from './textLook'

type Span = Pick<Rect, 'top' | 'bottom'>

/** Between two texts, in pixels of the design. */
const GAP = 24

const MIDDLE = DESIGN_CANVAS.height / 2

/**
 * A text with the place where it is seen. Unless the user has moved it, it makes way for the title, as that was
 * arranged, and an added text for the captions.
 */
export function placeClip(clip: TextClip, title: TitleConfig, clips: TextClip[] = []): TextClip {
  if (!isInUsualPlace(clip.lane, clip.look)) return clip
  const taken = [
    ...titlesAt(title, clip),
    ...(clip.lane === 'text' ? captionsAt(title, clips, clip) : []),
  ]
  const areaAt = (middle: number) => spanOf(withMiddle(clip, middle))
  const isFree = (middle: number) => {
    const { top, bottom } = areaAt(middle)
    const isOpen = top >= FREE_FOR_TEXT.top && bottom <= FREE_FOR_TEXT.bottom
    return isOpen && taken.every((one) => bottom + GAP <= one.top || top - GAP >= one.bottom)
  }
  // Lines are shorter further down, so how high a text is depends on its place.
  const halfAt = (middle: number) => middle - areaAt(middle).top
  const above = (edge: number) => edge - GAP - halfAt(edge - GAP - halfAt(edge))
  const below = (edge: number) => edge + GAP + halfAt(edge + GAP + halfAt(edge))

  const usual = MIDDLE + clip.look.y
  const beside = taken.flatMap(({ top, bottom }) => [above(top), below(bottom)])
  const [next = usual] = [usual, ...beside]
    .filter(isFree)
    .sort((one, other) => Math.abs(one - usual) - Math.abs(other - usual))
  return withMiddle(clip, next)
}

const withMiddle = (clip: TextClip, middle: number): TextClip => ({
  ...clip,
  look: { ...clip.look, y: middle - MIDDLE },
})

/** From the upper to the lower edge of a text in its place. */
function spanOf(clip: TextClip): Span {
  const half = (measureTextSpec(textSpecOf(clip))?.height ?? 0) / 2
  return { top: MIDDLE + clip.look.y - half, bottom: MIDDLE + clip.look.y + half }
}

const areTogether = (one: ClipTimes, other: ClipTimes) =>
  one.startSec < other.endSec && other.startSec < one.endSec

function titlesAt(title: TitleConfig, clip: TextClip): Span[] {
  if (!isFreeform(title)) {
    const { startSec, holdSec } = title
    const span = areTogether({ startSec, endSec: startSec + holdSec }, clip) && spanOfFixed(title)
    return span ? [span] : []
  }
  const isSeen = (layer: FreeformLayer) => {
    const { from, to } = layerTiming(title, layer)
    return from < to && areTogether({ startSec: from, endSec: to }, clip)
  }
  const isWritten = ({ kind, text }: FreeformLayer) => kind === 'text' && text.trim() !== ''
  return title.layers
    .filter((layer) => (isWritten(layer) || layer.around) && isSeen(layer))
    .map(areaOf)
}

const captionsAt = (title: TitleConfig, clips: TextClip[], clip: TextClip): Span[] =>
  clips
    .filter((one) => one.lane === 'caption' && isClipVisible(one) && areTogether(one, clip))
    .map((caption) => spanOf(placeClip(caption, title)))
