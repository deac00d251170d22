import { useEffect, useRef, useState } from 'react'

/** A shorter look back makes the time jump about. */
const LEAST_MS = 4000

/** How many seconds are left, by the pace so far; null while that says too little. */
export function useTimeLeft(percent: number): number | null {
  const start = useRef<{ at: number; percent: number }>(null)
  const [seconds, setSeconds] = useState<number | null>(null)
  useEffect(() => {
    const now = performance.now()
    start.current ??= { at: now, percent }
    const elapsed = now - start.current.at
    const progress = percent - start.current.percent
    if (progress < 0) start.current = { at: now, percent }
    if (elapsed < LEAST_MS || progress <= 0) return
    setSeconds(Math.ceil(((elapsed / progress) * (100 - percent)) / 1000))
  }, [percent])
  return seconds
}
