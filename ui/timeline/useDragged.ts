import { useRef, useState } from 'react'

/**
 * What the user drags at the moment, and how far it is: `shown` for drawing, `latest` for its release,
 * which may come before the last move is drawn.
 */
export function useDragged<Drag>() {
  const [shown, setShown] = useState<Drag | null>(null)
  const latest = useRef<Drag | null>(null)
  const show = (drag: Drag | null) => {
    latest.current = drag
    setShown(drag)
  }
  return { shown, latest, show }
}
