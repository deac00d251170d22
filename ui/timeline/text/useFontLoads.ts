import { useEffect, useReducer } from 'react'

/** Draws a component anew whenever letters have come, for texts then have another size. */
export function useFontLoads() {
  const [, drawAnew] = useReducer((count: number) => count + 1, 0)
  useEffect(() => {
    document.fonts.addEventListener('loadingdone', drawAnew)
    return () => document.fonts.removeEventListener('loadingdone', drawAnew)
  }, [])
}
