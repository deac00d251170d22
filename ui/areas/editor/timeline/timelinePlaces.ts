import type { RefObject } from 'react'

/** Where times and lanes are on the page. */
export interface TimelinePlaces {
  /** As wide as the whole duration. */
  boxRef: RefObject<HTMLElement | null>
  /** In seconds. */
  duration: number
  pxPerSecond: number
  /** The lane at a height of the page, or the nearest one. */
  trackAt(clientY: number): string | undefined
}
