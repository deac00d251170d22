import { Film } from 'lucide-react'
import { useState } from 'react'
import { LazyThumbnail } from '../../../media/LazyThumbnail'

interface VideoCoverProps {
  /** The address of the picture, which TikTok gives out for a while only. */
  src: string
  /** Where the video itself is by now. */
  path?: string
  className: string
}

/** The upright picture of a video on TikTok. */
export function VideoCover({ src, path, className }: VideoCoverProps) {
  const [failed, setFailed] = useState('')
  const isShown = src !== '' && src !== failed
  return (
    <span
      className={`relative grid aspect-4/5 shrink-0 place-items-center overflow-hidden bg-muted text-muted-foreground ${className}`}
    >
      {isShown ? (
        <img
          src={src}
          alt=""
          loading="lazy"
          draggable={false}
          referrerPolicy="no-referrer"
          className="absolute inset-0 size-full object-cover"
          onError={() => setFailed(src)}
        />
      ) : (
        <>
          <Film aria-hidden className="size-1/3" />
          {path && <LazyThumbnail path={path} />}
        </>
      )}
    </span>
  )
}
