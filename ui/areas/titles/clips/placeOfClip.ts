import { DESIGN_CANVAS } from '../../../../common/editor'
import { type FreeformLayer, layerTiming } from '../../../../common/titles/freeformConfig'
import { measureTextSpec } from '../../../timeline/text/drawText'
import { areaOf, type Rect } from '../design/arrangeTitle'
import { isFreeform, type TitleConfig } from '../work/titleTemplates'
import { type ClipTimes, isClipVisible, type TextClip, textSpecOf } from './textClip'
import { isInUsualPlace } from './textLook'

type Span = Pick<Rect, 'top' | 'bottom'>

/** Between two texts, in pixels of the design. */
const GAP = 24

/** Above are the tabs of the apps that show the video, below is its caption. */
const FREE: Span = { top: 180, bottom: 1560 }

const MIDDLE = DESIGN_CANVAS.height / 2

/**
 * Where the middle of a text is seen, from that of the frame. Unless the user has moved it, it makes way for
 * the title, as it was arranged, and a text for the captions.
 */
export function placeOfClip(clip: TextClip, title: TitleConfig, clips: TextClip[] = []) {
  const { x, y } = clip.look
  if (!isInUsualPlace(clip.lane, clip.look)) return { x, y }
  const half = (measureTextSpec(textSpecOf(clip))?.height ?? 0) / 2
  const taken = [
    ...titlesAt(title, clip),
    ...(clip.lane === 'text' ? captionsAt(title, clips, clip) : []),
  ]
  const isFree = (middle: number) =>
    middle - half >= FREE.top &&
    middle + half <= FREE.bottom &&
    taken.every(({ top, bottom }) => middle + half + GAP <= top || middle - half - GAP >= bottom)
  const usual = MIDDLE + y
  const beside = taken.flatMap(({ top, bottom }) => [top - GAP - half, bottom + GAP + half])
  const [next = usual] = [usual, ...beside]
    .filter(isFree)
    .sort((one, other) => Math.abs(one - usual) - Math.abs(other - usual))
  return { x, y: next - MIDDLE }
}

const areTogether = (one: ClipTimes, other: ClipTimes) =>
  one.startSec < other.endSec && other.startSec < one.endSec

function titlesAt(title: TitleConfig, clip: TextClip): Span[] {
  if (!isFreeform(title)) return []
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
    .map((caption) => {
      const middle = MIDDLE + placeOfClip(caption, title).y
      const half = (measureTextSpec(textSpecOf(caption))?.height ?? 0) / 2
      return { top: middle - half, bottom: middle + half }
    })
