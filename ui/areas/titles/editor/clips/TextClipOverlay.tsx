/*
 * Draws the texts that are due at the player's time on a canvas over the video, and lays a box
 * over each that the pointer can grab while the video stands still. Positions are kept in units of
 * the design canvas, from its middle, and `scale` turns them into pixels of the stage. A press
 * goes through `begin`, `move` and `end`; the place is held in the drag until `end` writes it to
 * the store. A press that hardly moves counts as a click and leads to the field with the words.
 */
import { memo, type PointerEvent, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { DEFAULT_CLIP_TRANSFORM, DESIGN_CANVAS } from '../../../../../common/editor'
import { cn } from '../../../../kit/cn'
import type { PlayerRef } from '../../../../timeline/player'
import { type DrawnText, drawTextSpec, measureTextSpec } from '../../../../timeline/text/drawText'
import { loadTextFont } from '../../../../timeline/text/textPictures'
import { useFontLoads } from '../../../../timeline/text/useFontLoads'
import { useDragged } from '../../../../timeline/useDragged'
import { usePlayerTime } from '../../../../timeline/usePlayerTime'
import { placeClip } from '../../clips/placeClip'
import { isClipAt, type TextClip, textSpecOf } from '../../clips/textClip'
import { placeOnVideo } from '../../clips/textLook'
import { finishedTitle } from '../../work/titleBatch'
import type { Title } from '../../work/titleTemplates'
import { CLIP_TEXT_ID } from './ClipSettings'
import { useClipSelection } from './clipSelection'
import { LANE_COLORS } from './lanes'
import { useTextClips } from './useTextClips'

interface TextClipOverlayProps {
  videoRef: PlayerRef
  playing: boolean
  /** Of the stage, in pixels. */
  width: number
  /** With what the video says. */
  title: Title
}

interface Place {
  x: number
  y: number
}

interface ClipDrag {
  clip: TextClip
  /** Where the text and the pointer were when it began. */
  from: { text: Place; pointer: Place }
  /** Where the text now is; null until the pointer has moved. */
  place: Place | null
}

/** A hand that presses a button moves so far, in pixels. */
const CLICK_PX = 3
/** What an empty text could say; it isn't exported. */
const FAINT = 0.45

/** The texts in time over their video. While it stands still, the user moves them. */
export const TextClipOverlay = memo(function TextClipOverlay(props: TextClipOverlayProps) {
  const { videoRef, playing, width } = props
  const { t } = useTranslation()
  const { clips, changeClip } = useTextClips()
  const { clipId, pickClip } = useClipSelection()
  const drag = useDragged<ClipDrag>()
  const scale = width / DESIGN_CANVAS.width
  // Gives the indexes of the texts due now as a string such as "0,2". Equal strings compare as
  // equal, which a new array for each moment would not.
  const seen = usePlayerTime(videoRef, (sec) =>
    clips.flatMap((clip, index) => (isClipAt(clip, sec) ? index : [])).join(),
  )
  useFontLoads()
  const title = finishedTitle(props.title).config
  const texts = seen.split(',').flatMap((index) => {
    // With no text due, `split` still gives one empty string, and `Number('')` is 0, which would
    // show the first clip. `NaN` finds none.
    const clip = clips[Number(index || Number.NaN)]
    if (!clip) return []
    const isEmpty = clip.text.trim() === ''
    const text = isEmpty && !playing ? t('titleWorkflow.texts.newText') : clip.text
    // Null for the other clips and for a press that hasn't moved yet; spreading null below changes
    // nothing.
    const dragged = drag.shown?.clip.id === clip.id ? drag.shown.place : null
    const moved = { ...clip, text, look: { ...clip.look, ...dragged } }
    // A dragged text is drawn right where the pointer takes it; `placeClip` has its say again once
    // it is let go.
    const placed = dragged ? moved : placeClip(moved, title, clips)
    const { x, y } = placed.look
    return { clip, spec: textSpecOf(placed), x, y, opacity: isEmpty ? FAINT : 1 }
  })
  // `texts` is a new array on each render. As a string it starts the effect below only when a spec
  // has really changed.
  const wanted = JSON.stringify(texts.map(({ spec }) => spec))
  useEffect(() => {
    for (const spec of JSON.parse(wanted) as DrawnText[]) void loadTextFont(spec)
  }, [wanted])

  const canvas = useRef<HTMLCanvasElement>(null)
  // Has no list of dependencies, so it draws after each render. It must, since a canvas loses its
  // picture when its width or height is set.
  useEffect(() => {
    const context = canvas.current?.getContext('2d')
    if (!context) return
    // The context outlives the render, so without the reset each scale would multiply the one
    // before. It also lets `clearRect` work in the canvas's own pixels.
    context.resetTransform()
    context.clearRect(0, 0, context.canvas.width, context.canvas.height)
    // From here on, drawing is in design units: at a scale of 0.5 and 2 device pixels per pixel,
    // one unit is one pixel of the canvas.
    context.scale(scale * devicePixelRatio, scale * devicePixelRatio)
    for (const { spec, x, y, opacity } of texts) {
      drawTextSpec(context, spec, { ...DEFAULT_CLIP_TRANSFORM, x, y }, opacity)
    }
  })

  function begin(event: PointerEvent, clip: TextClip, text: Place) {
    if (event.button !== 0) return
    event.stopPropagation() // else the layers below would be meant
    // Moves keep coming here when the pointer leaves the box. Losing the capture, by release or by
    // cancelling, is what calls `end`.
    event.currentTarget.setPointerCapture(event.pointerId)
    pickClip(clip.id)
    const pointer = { x: event.clientX, y: event.clientY }
    drag.show({ clip, from: { text, pointer }, place: null })
  }
  function move({ clientX, clientY }: PointerEvent) {
    const { latest } = drag
    // Moves also arrive when the pointer merely passes over a box, with no press before them.
    if (!latest.current) return
    const { clip, from, place } = latest.current
    const [dx, dy] = [clientX - from.pointer.x, clientY - from.pointer.y]
    // 3 px to the right is still a click; 3 px right and 1 px down, about 3.16, is a drag. Once
    // there is a place the limit no longer applies, so the text can be taken back close to where
    // it was.
    if (!place && Math.hypot(dx, dy) <= CLICK_PX) return
    const { x, y } = from.text
    // Counted from where the drag began, so rounding can't add up. At a scale of 0.5, 10 px of the
    // pointer are 20 units.
    drag.show({ clip, from, place: placeOnVideo(x + dx / scale, y + dy / scale) })
  }
  function end() {
    const { clip, place } = drag.latest.current ?? {}
    drag.show(null)
    if (!clip) return
    // `pickClip` has already asked for the section with the settings when the press began.
    if (!place) return document.getElementById(CLIP_TEXT_ID)?.focus() // the user wants to write
    const look = { ...clip.look, x: Math.round(place.x), y: Math.round(place.y) }
    changeClip(clip.id, { look })
  }

  return (
    <>
      <canvas
        ref={canvas}
        width={width * devicePixelRatio}
        height={(width * devicePixelRatio * DESIGN_CANVAS.height) / DESIGN_CANVAS.width}
        className="pointer-events-none absolute inset-0 size-full"
      />
      {!playing &&
        texts.map(({ clip, spec, x, y }) => {
          // Without a size there is nothing to grab. The box is centred on the text, as x and y
          // are that of its middle.
          const size = measureTextSpec(spec)
          return (
            size && (
              <div
                key={clip.id}
                data-clip={clip.id}
                className={cn(
                  'absolute -translate-1/2 cursor-move touch-none rounded-sm border-2 border-transparent border-dashed hover:border-white/70',
                  clip.id === clipId && LANE_COLORS[clip.lane].frame,
                )}
                style={{
                  left: (DESIGN_CANVAS.width / 2 + x) * scale,
                  top: (DESIGN_CANVAS.height / 2 + y) * scale,
                  width: size.width * scale,
                  height: size.height * scale,
                }}
                onPointerDown={(event) => begin(event, clip, { x, y })}
                onPointerMove={move}
                onLostPointerCapture={end}
              />
            )
          )
        })}
    </>
  )
})
