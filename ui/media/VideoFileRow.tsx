import type { ReactNode } from 'react'
import { FileName } from '../kit/content/FileName'
import { Badge } from '../kit/controls/Badge'
import { ThumbnailPlayButton } from './ThumbnailPlayButton'

interface VideoFileRowProps {
  path: string
  name: string
  /** Such as "12.35 MB", or "unknown". */
  size: string
  onPreview(): void
  /** What else can be done with it. */
  children: ReactNode
}

/** A finished video in a list. */
export const VideoFileRow = ({ path, name, size, onPreview, children }: VideoFileRowProps) => (
  <li className="flex items-center gap-3 rounded-lg border p-1.5">
    <ThumbnailPlayButton path={path} onPlay={onPreview} />
    <FileName className="grow text-sm">{name}</FileName>
    {size !== 'unknown' && (
      <Badge variant="secondary" className="text-muted-foreground">
        {size}
      </Badge>
    )}
    {children}
  </li>
)
