/*
 * Turns pointer events on the preview into selecting, moving and opening clips. A press finds the
 * clip under the pointer and may begin a drag, which is kept in a ref so that moves cause no
 * render of their own. Moves then edit the document live under the gesture name 'canvas', and
 * losing the pointer capture ends both the drag and the gesture.
 */
import { type MouseEvent, type PointerEvent, useRef } from 'react'
import { DESIGN_CANVAS, type EditorClip } from '../../../../common/editor'
import { useWork } from '../../../project/work'
import {
  changeClip,
  isLocked,
  primaryClip,
  select,
  toggleSelected,
} from '../document/editorDocument'
import { writeText } from '../work/editorView'
import { editorWork } from '../work/editorWork'
import { clipAt } from './clipBox'
import { frameOf } from './frameOf'

/** A hand that only presses moves so far, in pixels. */
const CLICK_PX = 3

/**
 * The clip is kept as it was when pressed. Each move adds the whole distance since `start` to that
 * first position, so rounding can't add up over many moves.
 */
interface Drag {
  clip: EditorClip
  /** In pixels of the screen. */
  start: { x: number; y: number }
  isMoving: boolean
}

/** Selects the clip that is pressed, and moves it; while the video plays, a press stops it. */
export function useCanvasDrag() {
  const { document, clock, actions } = useWork(editorWork)
  const drag = useRef<Drag | null>(null)

  function onPointerDown({ currentTarget, button, ...event }: PointerEvent<HTMLElement>) {
    if (button !== 0) return
    if (!clock.paused) return clock.pause()
    const { left, top, width, height } = currentTarget.getBoundingClientRect()
    const all = document.get()
    // Screen pixels become units of the design canvas, with 0 in its middle. On a preview 400 px
    // wide, a press 100 px from its left gives (0.25 - 0.5) times the design width: a quarter of
    // it left of the middle.
    const clip = clipAt(all, frameOf(all, clock.currentTime), {
      x: ((event.clientX - left) / width - 0.5) * DESIGN_CANVAS.width,
      y: ((event.clientY - top) / height - 0.5) * DESIGN_CANVAS.height,
    })
    // With a modifier key, a press only adds the clip to the selection or takes it out, and never
    // begins a drag.
    if (event.shiftKey || event.ctrlKey || event.metaKey) {
      if (clip) actions.edit(toggleSelected, clip.id)
      return
    }
    actions.edit(select, clip ? [clip.id] : [])
    // A clip on a locked track is still selected above, but can't be moved.
    if (!clip || isLocked(all, clip)) return
    // With the capture, moves go on arriving outside the element, and its loss is the one place
    // where a drag ends.
    currentTarget.setPointerCapture(event.pointerId)
    drag.current = { clip, start: { x: event.clientX, y: event.clientY }, isMoving: false }
  }

  function onPointerMove({ currentTarget, clientX, clientY }: PointerEvent<HTMLElement>) {
    if (!drag.current) return
    const { clip, start } = drag.current
    const [dx, dy] = [clientX - start.x, clientY - start.y]
    // A move of (3, 0) is still a click, while (3, 1) is about 3.16 px and drags. Once true it
    // stays so, even if the hand comes back to where it began.
    drag.current.isMoving ||= Math.hypot(dx, dy) > CLICK_PX
    if (!drag.current.isMoving) return
    const { width, height } = currentTarget.getBoundingClientRect()
    const x = clip.transform.x + (dx * DESIGN_CANVAS.width) / width
    const y = clip.transform.y + (dy * DESIGN_CANVAS.height) / height
    // Only x and y come from the drag; the rest is taken from the clip as it is now, so other
    // changes to it are kept.
    actions.editLive('canvas', changeClip, clip.id, (own) => ({
      ...own,
      transform: { ...own.transform, x, y },
    }))
  }

  function onLostPointerCapture() {
    drag.current = null
    actions.endGesture('canvas')
  }
  /** A third click would take the focus away again from the text that a double click leads to. */
  function onClick({ detail }: MouseEvent) {
    if (detail >= 2) writeText(primaryClip(document.get()))
  }
  return { onPointerDown, onPointerMove, onLostPointerCapture, onClick }
}
