import type { KeyboardEvent, PointerEvent } from 'react'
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
  const placeOf = (event: globalThis.PointerEvent | PointerEvent) =>
    axis === 'x' ? event.clientX : event.clientY

  function onPointerDown(event: PointerEvent<HTMLElement>) {
    if (event.button !== 0) return
    const line = event.currentTarget
    const edge = placeOf(event) + size
    const move = (moved: globalThis.PointerEvent) => onResize(edge - placeOf(moved))
    line.setPointerCapture(event.pointerId)
    line.addEventListener('pointermove', move)
    line.addEventListener(
      'lostpointercapture',
      () => line.removeEventListener('pointermove', move),
      {
        once: true,
      },
    )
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
        'relative z-10 shrink-0 touch-none bg-border outline-none before:absolute hover:bg-primary focus-visible:bg-primary',
        axis === 'x'
          ? 'w-px cursor-col-resize before:inset-y-0 before:-inset-x-1'
          : 'h-px cursor-row-resize before:inset-x-0 before:-inset-y-1',
      )}
      onPointerDown={onPointerDown}
      onKeyDown={onKeyDown}
    />
  )
}
