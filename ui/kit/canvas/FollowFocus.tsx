import { useOptionsStore, useReactFlow } from '@xyflow/react'
import { useEffect } from 'react'
import { usePanTo } from './useShowView'

const MARGIN = 24

/** A step itself takes the focus when the view is led there already. */
const CONTROL = '.react-flow__node :not([role=group]):focus-visible'

/** Pans to the control that the keyboard is at, where that is outside the view. */
export function useFollowFocus() {
  const { getViewport } = useReactFlow()
  const panTo = usePanTo()
  const pane = useOptionsStore(({ domNode }) => domNode)
  return () => {
    const target = pane?.querySelector(CONTROL)
    if (!pane || !target) return
    const control = (target.closest('li') ?? target).getBoundingClientRect() // with its row's name
    const view = pane.getBoundingClientRect()
    // Signposts and zoom buttons lie over the steps.
    const [signposts, buttons] = ['.top', '.bottom.left'].map((side) =>
      pane.querySelector(`.react-flow__panel${side}`)?.getBoundingClientRect(),
    )
    const bottom = Math.min(view.bottom, innerHeight) // a very low window cuts the canvas
    const shift = {
      x: intoView(control.left, control.right, buttons?.right ?? view.left, view.right),
      y: intoView(control.top, control.bottom, signposts?.bottom ?? view.top, bottom),
    }
    if (shift.x === 0 && shift.y === 0) return
    const { x, y, zoom } = getViewport()
    panTo({ x: x + shift.x, y: y + shift.y, zoom })
  }
}

/** Elsewhere the browser scrolls to what the keyboard reaches, but the canvas undoes that. */
export function FollowFocus() {
  const pane = useOptionsStore(({ domNode }) => domNode)
  const followFocus = useFollowFocus()
  useEffect(() => {
    // By the next frame, the list that holds the control has scrolled to it.
    const follow = () => requestAnimationFrame(followFocus)
    pane?.addEventListener('focusin', follow)
    return () => pane?.removeEventListener('focusin', follow)
  })
  return null
}

function intoView(start: number, end: number, viewStart: number, viewEnd: number): number {
  if (start < viewStart) return viewStart + MARGIN - start
  return end > viewEnd ? viewEnd - MARGIN - end : 0
}
