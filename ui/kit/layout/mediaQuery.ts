/*
 * Turns breakpoint names or conditions into a media query and keeps a component in step with it.
 * `toMediaQuery` only builds the string; `useMediaQuery` listens for changes of that query and
 * reads its current match.
 */
import { useCallback, useSyncExternalStore } from 'react'

/** Window widths in CSS pixels, the same as in theme.css. */
export const BREAKPOINTS = {
  sm: 640,
  md: 800,
  lg: 1024,
  xl: 1280,
  '2xl': 1536,
  '3xl': 1600,
  '4xl': 2000,
}

type Breakpoint = keyof typeof BREAKPOINTS

export interface MediaConditions {
  min?: number | Breakpoint
  /** The first width that is too wide. */
  max?: number | Breakpoint
  pointer?: 'coarse' | 'fine'
}

/**
 * Own keys only, so that a token like "toString" is no breakpoint.
 */
const isBreakpoint = (name: string): name is Breakpoint => Object.hasOwn(BREAKPOINTS, name)
const widthOf = (width: number | Breakpoint) =>
  typeof width === 'number' ? width : BREAKPOINTS[width]
const minWidth = (width: number | Breakpoint) => `(min-width: ${widthOf(width)}px)`
/**
 * One less, as the bound is exclusive: max-md gives 799px and md starts at 800px.
 */
const maxWidth = (width: number | Breakpoint) => `(max-width: ${widthOf(width) - 1}px)`

/** Takes conditions, breakpoints as in a class name ("sm:max-lg") or a ready media query. */
export function toMediaQuery(input: string | MediaConditions): string {
  if (typeof input === 'object') {
    const { min, max, pointer } = input
    const conditions = [
      min !== undefined && minWidth(min),
      max !== undefined && maxWidth(max),
      pointer && `(pointer: ${pointer})`,
    ]
    // Without conditions the joined string is empty, so a query that fits every width takes its
    // place.
    return conditions.filter(Boolean).join(' and ') || minWidth(0)
  }
  if (input.startsWith('(')) return input
  const conditions = input.split(':').flatMap((token) => {
    const name = token.replace(/^max-/, '')
    // Other tokens are dropped: "md:hover" keeps only the width of md.
    if (!isBreakpoint(name)) return []
    return name === token ? minWidth(name) : maxWidth(name)
  })
  return conditions.join(' and ') || input
}

/** Whether the window matches now. */
export function useMediaQuery(input: string | MediaConditions): boolean {
  const query = toMediaQuery(input)
  // Stays the same function while the query does; a new one on each render would make React
  // subscribe again.
  const subscribe = useCallback(
    (listener: () => void) => {
      const list = matchMedia(query)
      list.addEventListener('change', listener)
      return () => list.removeEventListener('change', listener)
    },
    [query],
  )
  return useSyncExternalStore(subscribe, () => matchMedia(query).matches)
}
