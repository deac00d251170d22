import { type RefObject, useLayoutEffect, useState } from 'react'

const LEAST_ROWS = 5
const ROW_HEIGHT = 45
/** Of all that stands around the rows, in the list and below it. */
const OTHER_HEIGHT = 185

/** As many rows as the window has room for below the top of the list. */
export function usePageSize(list: RefObject<HTMLElement | null>): number {
  const [pageSize, setPageSize] = useState(LEAST_ROWS)
  useLayoutEffect(() => {
    const screen = list.current?.closest('[data-slot=screen]')
    if (!screen) return
    const measure = () => {
      const { top = 0 } = list.current?.getBoundingClientRect() ?? {}
      const above = top - screen.getBoundingClientRect().top + screen.scrollTop
      const room = screen.clientHeight - above - OTHER_HEIGHT
      setPageSize(Math.max(LEAST_ROWS, Math.floor(room / ROW_HEIGHT)))
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(screen)
    return () => observer.disconnect()
  }, [list])
  return pageSize
}
