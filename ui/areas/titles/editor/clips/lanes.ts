/*
 * Gives each lane its icon and its colours, sky for captions and violet for texts, so that it
 * looks the same wherever it is shown.
 */
import { Captions, MessageSquareText } from 'lucide-react'
import type { TextLane } from '../../clips/textClip'

export const LANE_ICONS = { caption: Captions, text: MessageSquareText } as const

interface LaneColors {
  /** Around the text on the video. */
  frame: string
  /** On the timeline. */
  block: string
  selected: string
}

/**
 * Class names are written out whole, since Tailwind finds them by searching the source.
 */
export const LANE_COLORS: Record<TextLane, LaneColors> = {
  caption: {
    frame: 'border-sky-500',
    block: 'border-sky-500/60 bg-sky-500/20',
    selected: 'border-sky-500 bg-sky-500/45 ring-1 ring-sky-500',
  },
  text: {
    frame: 'border-violet-500',
    block: 'border-violet-500/60 bg-violet-500/20',
    selected: 'border-violet-500 bg-violet-500/45 ring-1 ring-violet-500',
  },
}
