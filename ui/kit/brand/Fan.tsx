import type { CSSProperties, ReactNode } from 'react'

/** By their distance from the frame in front. */
const BLADES = [3, 2, 1, 0]

export interface FanPose {
  /** From 0, a single frame, to 1. */
  open?: number
  /** So many frames have their picture, the last one maybe in part. All of them when nothing is said. */
  filled?: number
  /** Take the place of the fan's own, the first in front. There may be fewer. */
  pictures?: ReactNode[]
  /** It opens before the user's eyes. */
  unfolding?: boolean
}

/** The application's picture. It fills its parent, which is a `fan-stage`. */
export const Fan = ({ open = 1, filled, pictures, unfolding }: FanPose) => (
  <div
    aria-hidden
    data-slot="fan"
    data-filling={filled !== undefined}
    data-unfolding={unfolding}
    className="fan"
    style={{ '--open': open, '--filled': filled } as CSSProperties}
  >
    {BLADES.filter((blade) => !pictures || blade < pictures.length).map((blade) => (
      <div key={blade} className="fan-blade">
        {pictures && <span className="absolute inset-0">{pictures[blade]}</span>}
      </div>
    ))}
  </div>
)
