/*
 * Draws a coloured tile with an icon, a number and a label over a decorative picture. The chosen
 * frame decides both the colours and the picture.
 */
import type { LucideIcon } from 'lucide-react'

/** Each tile is cut from a frame of the fan. */
const LOOKS = {
  plain: 'bg-[#d3159f] text-white',
  titled: 'bg-[#f79ad6] text-[#2a1022]',
  split: 'bg-[#72b52c] text-[#16240a]',
}

interface StatTileProps {
  /**
   * Also the name of the picture: 'split' loads /fan/split.svg, so a new look needs a file too.
   */
  frame: keyof typeof LOOKS
  icon: LucideIcon
  value: number
  label: string
}

/**
 * `isolate` keeps the picture's negative z-index inside the tile: behind the text, above the
 * background.
 */
export const StatTile = ({ frame, icon: Icon, value, label }: StatTileProps) => (
  <div className={`@container relative isolate overflow-hidden rounded-2xl p-5 ${LOOKS[frame]}`}>
    <img
      src={`/fan/${frame}.svg`}
      alt=""
      className="absolute -top-16 left-[max(190px,100%-164px)] -z-1 w-45 max-w-none @max-[260px]:hidden"
    />
    <div className="flex items-center gap-4">
      <span className="rounded-xl bg-white/24 p-2.5">
        <Icon aria-hidden className="size-5" />
      </span>
      <span className="grid gap-1.5">
        <span className="display-title font-sans text-4xl tabular-nums leading-none">{value}</span>
        <span className="text-sm leading-none">{label}</span>
      </span>
    </div>
  </div>
)
