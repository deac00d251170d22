import { type KeyboardEvent, type PointerEvent, useRef } from 'react'
import { cn } from '../../../kit/cn'
import { EDITOR_PANE_LIMITS, type EditorPane } from './useEditorLayout'

const KEY_STEP_PX = 20

interface EditorSplitterProps {
  /** It lies before this pane: at its left, or above it. */
  pane: EditorPane
  axis: 'x' | 'y'
  label: string
  /** Of the pane, in pixels. */
  size: number
  onResize(size: number): void
}

/** The line between panes, with which the user makes one of them larger. */
export function EditorSplitter({ pane, axis, label, size, onResize }: EditorSplitterProps) {
  const placeOf = ({ clientX, clientY }: PointerEvent) => (axis === 'x' ? clientX : clientY)
  /** The far edge of the pane while the line is dragged. */
  const edge = useRef(0)

  function onPointerDown(event: PointerEvent<HTMLElement>) {
    if (event.button !== 0) return
    const line = event.currentTarget
    const { offsetWidth, offsetHeight } = line.nextElementSibling as HTMLElement
    edge.current = placeOf(event) + (axis === 'x' ? offsetWidth : offsetHeight)
    line.setPointerCapture(event.pointerId)
  }
  function onPointerMove(event: PointerEvent<HTMLElement>) {
    const isDragged = event.currentTarget.hasPointerCapture(event.pointerId)
    if (isDragged) onResize(edge.current - placeOf(event))
  }
  function onKeyDown({ key }: KeyboardEvent) {
    if (key === (axis === 'x' ? 'ArrowLeft' : 'ArrowUp')) onResize(size + KEY_STEP_PX)
    if (key === (axis === 'x' ? 'ArrowRight' : 'ArrowDown')) onResize(size - KEY_STEP_PX)
  }
  const { min, max } = EDITOR_PANE_LIMITS[pane]
  return (
    // biome-ignore lint/a11y/useSemanticElements: a line that can be moved is no <hr>
    <div
      role="separator"
      tabIndex={0}
      aria-label={label}
      aria-orientation={axis === 'x' ? 'vertical' : 'horizontal'}
      aria-valuemin={min}
      aria-valuemax={max}
      aria-valuenow={size}
      className={cn(
        'relative z-10 shrink-0 touch-none bg-border outline-none before:absolute hover:bg-primary focus-visible:bg-primary focus-visible:outline-hidden',
        axis === 'x'
          ? 'w-px cursor-col-resize before:inset-y-0 before:-inset-x-1'
          : 'h-px cursor-row-resize before:inset-x-0 before:-inset-y-1',
      )}
      onPointerDown={onPointerDown}
      onPointerMove={onPointerMove}
      onKeyDown={onKeyDown}
    />
  )
}
