import {
  Film,
  ImageIcon,
  type LucideIcon,
  Music,
  Shapes,
  TriangleAlert,
  Type,
  VolumeX,
} from 'lucide-react'
import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import type { EditorClip } from '../../../../common/editor'
import { cn } from '../../../kit/cn'
import { TimelineBar } from '../../../timeline/TimelineBar'
import { formatClockTime } from '../../../timeline/times'
import { endOf } from '../document/clipTimes'
import type { ClipKind, EditorAsset } from '../document/editorDocument'
import { useClipName } from '../document/useClipName'
import { ClipPictures } from './ClipPictures'

const ICONS: Record<ClipKind, LucideIcon> = {
  video: Film,
  image: ImageIcon,
  audio: Music,
  text: Type,
  shape: Shapes,
}

const COLORS: Record<ClipKind, string> = {
  video: 'border-primary/40 bg-primary/20',
  image: 'border-primary/40 bg-primary/20',
  audio: 'border-emerald-500/50 bg-emerald-500/25',
  text: 'border-fuchsia-500/50 bg-fuchsia-500/25',
  shape: 'border-cyan-500/50 bg-cyan-500/25',
}

/** Its frame is seen through whatever lies over the clip. */
const SELECTED =
  'border-primary *:data-part:bg-primary after:pointer-events-none after:absolute after:inset-0 after:z-1 after:rounded-[inherit] after:border-2 after:border-primary forced-colors:after:border-[Highlight]'

interface ClipBlockProps {
  clip: EditorClip
  kind: ClipKind
  /** Of the timeline, in seconds. */
  duration: number
  /** None for texts and shapes. */
  asset: EditorAsset | undefined
  /** In pixels. */
  height: number
  /** It is wide enough to say what it is. */
  hasLabel: boolean
  /** A text says at least its first words. */
  isReadable: boolean
  /** It is wide enough to show what is seen of its file. */
  isPictured: boolean
  isSelected: boolean
  isDragged: boolean
  isLocked: boolean
  /** The keyboard gets to it with Tab, and to all others from there. */
  isTabStop: boolean
}

/** One of hundreds: it is drawn anew only when something of it has changed. */
export const ClipBlock = memo(function ClipBlock(props: ClipBlockProps) {
  const { clip, kind, duration, asset, height, hasLabel, isSelected, isDragged } = props
  const hasPicture = props.isPictured && asset && !asset.fault && kind !== 'audio'
  const Icon = asset?.fault ? TriangleAlert : ICONS[kind]
  const { t } = useTranslation()
  const name = useClipName(clip, asset)
  const length = formatClockTime(clip.durationSec)
  return (
    <TimelineBar
      data-clip={clip.id}
      role="option"
      aria-selected={isSelected}
      aria-label={t('videoEditor.timeline.clip', {
        kind: t(`videoEditor.timeline.kind.${kind}`),
        name,
        start: formatClockTime(clip.startSec),
        length,
      })}
      tabIndex={props.isTabStop ? 0 : -1}
      start={clip.startSec}
      end={endOf(clip)}
      duration={duration}
      className={cn(
        'focus-ring pointer-events-auto touch-none in-data-hidden:border-dashed in-data-hidden:bg-transparent',
        COLORS[kind],
        isSelected && SELECTED,
        isDragged && 'z-2 cursor-grabbing opacity-85 shadow-lg',
        props.isLocked && 'cursor-default *:data-part:hidden',
      )}
      picture={hasPicture && <ClipPictures clip={clip} asset={asset} height={height} />}
    >
      {!hasLabel && kind === 'text' && props.isReadable && (
        <span
          className={cn(
            'line-clamp-3 whitespace-normal text-[11px] leading-tight',
            isSelected ? '-mx-0.5' : '-mx-2', // beside the ends to drag it by, once they are seen
          )}
        >
          {name}
        </span>
      )}
      {hasLabel && (
        <span
          className={cn(
            'grid justify-items-start gap-0.5 text-[11px] leading-snug [&_svg]:size-3 [&_svg]:shrink-0',
            hasPicture && '*:rounded-sm *:bg-black/60 *:px-1 *:py-0.5 *:text-white',
          )}
        >
          <span className="flex max-w-full items-center gap-1">
            <Icon />
            <span className="truncate">{name}</span>
            {clip.silent && kind !== 'audio' && <VolumeX />}
          </span>
          {/* Keeps them two words where they are read out. */ ' '}
          <span className="tabular-nums">{length}</span>
        </span>
      )}
    </TimelineBar>
  )
})
