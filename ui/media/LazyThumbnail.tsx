import { useQuery } from '@tanstack/react-query'
import { useRef } from 'react'
import { freshQueryOptions } from '../client/queryClient'
import { useIsNear } from '../kit/useIsNear'
import { thumbnailOf } from './thumbnails'

interface ThumbnailProps {
  path: string
  /** Of which second; where nothing speaks for one, the picture is from near the start. */
  moment?: number
}

/**
 * Fills its positioned parent with a picture of a local video while it is near the screen. Whoever
 * scrolls past hundreds of videos waits only for the pictures of the last ones.
 */
export function LazyThumbnail(props: ThumbnailProps) {
  const box = useRef<HTMLSpanElement>(null)
  const isNear = useIsNear(box)
  return (
    <span ref={box} className="absolute inset-0">
      {isNear && <Thumbnail {...props} />}
    </span>
  )
}

/** Draws nothing while there is no picture, and for a video that can't be decoded. */
function Thumbnail({ path, moment }: ThumbnailProps) {
  const { data: picture } = useQuery({
    queryKey: ['thumbnail', path, moment],
    queryFn: ({ signal }) => thumbnailOf(path, signal, moment),
    ...freshQueryOptions,
    retry: false,
    gcTime: 0, // pictures have a bounded cache of their own
  })
  return (
    picture && <img src={picture} alt="" draggable={false} className="size-full object-cover" />
  )
}
