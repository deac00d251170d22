import type { LucideIcon } from 'lucide-react'
import { Link } from '../../../kit/Link'

/** Each tile has the color of a frame of the fan, which leans in from its right. */
const LOOKS = {
  plain: 'bg-frame-plain text-white',
  titled: 'bg-frame-titled text-[#2a1022]',
  split: 'bg-frame-split text-[#16240a]',
}

interface StatTileProps {
  frame: keyof typeof LOOKS
  icon: LucideIcon
  value: number
  label: string
}

/** Leads to the projects, which tell how much of it is in each, and where. */
export const StatTile = ({ frame, icon: Icon, value, label }: StatTileProps) => (
  <Link
    to="/projects"
    className="@container relative flex items-center gap-4 overflow-hidden rounded-2xl border bg-card p-5 shadow-xs focus-ring hover:bg-accent/50"
  >
    <span className={`rounded-xl p-2.5 ${LOOKS[frame]}`}>
      <Icon aria-hidden className="size-5" />
    </span>
    <span className="grid gap-1.5">
      <span className="display-title font-sans text-4xl tabular-nums leading-none">{value}</span>
      <span className="text-muted-foreground text-sm leading-none">{label}</span>
    </span>
    <img
      src={`/fan/${frame}.svg`}
      alt=""
      className="absolute top-5 right-8 w-18 rotate-14 rounded-lg @max-[260px]:hidden"
    />
  </Link>
)
