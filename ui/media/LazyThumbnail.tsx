import { useQuery } from '@tanstack/react-query'
import { type RefObject, useEffect, useRef, useState } from 'react'
import { freshQueryOptions } from '../app/queryClient'
import { cn } from '../kit/cn'
import { thumbnailOf } from './thumbnails'

interface ThumbnailProps {
  /** Of a local video. */
  path: string
  className?: string
}

/**
 * Fills its positioned parent with a picture of the video while it is near the screen. Whoever
 * scrolls past hundreds of videos waits only for the pictures of the last ones.
 */
export function LazyThumbnail(props: ThumbnailProps) {
  const box = useRef<HTMLSpanElement>(null)
  const isNear = useInView(box, '200px')
  return (
    <span ref={box} className="absolute inset-0">
      {isNear && <MediaThumbnail {...props} />}
    </span>
  )
}

/** Draws nothing while there is no picture, and for a video that can't be decoded. */
export function MediaThumbnail({ path, className }: ThumbnailProps) {
  const { data: picture } = useQuery({
    queryKey: ['thumbnail', path],
    queryFn: ({ signal }) => thumbnailOf(path, signal),
    ...freshQueryOptions,
    retry: false,
    gcTime: 0, // pictures have a bounded cache of their own
  })
  return (
    picture && <img src={picture} alt="" draggable={false} className={cn('size-full', className)} />
  )
}

/** Whether the element is this close to what can be seen. */
function useInView(element: RefObject<Element | null>, margin: string) {
  const [isInView, setInView] = useState(false)
  useEffect(() => {
    const observer = new IntersectionObserver(
      (entries) => setInView(entries.at(-1)?.isIntersecting === true),
      { rootMargin: margin, scrollMargin: margin },
    )
    if (element.current) observer.observe(element.current)
    return () => observer.disconnect()
  }, [element, margin])
  return isInView
}
