import { type RefObject, useEffect, useState } from 'react'

const NEAR = '200px'

/** Whether an element is on the screen, or soon will be if the user scrolls on. */
export function useIsNear(element: RefObject<Element | null>): boolean {
  const [isNear, setNear] = useState(false)
  useEffect(() => {
    const observer = new IntersectionObserver(
      (entries) => setNear(entries.at(-1)?.isIntersecting === true),
      { rootMargin: NEAR, scrollMargin: NEAR },
    )
    if (element.current) observer.observe(element.current)
    return () => observer.disconnect()
  }, [element])
  return isNear
}
