import type { CSSProperties } from 'react'

/** By their distance from the frame in front. */
const BLADES = [3, 2, 1, 0]

export interface FanPose {
  /** From 0, a single frame, to 1. */
  open?: number
  /** So many frames have their picture; the next one is on its way. */
  filled?: number
  /** For as long as the application waits for somebody. */
  breathing?: boolean
  leaving?: boolean
}

/** The application's picture. It fills its parent, which is a `fan-stage`. */
export const Fan = ({ open = 1, filled = BLADES.length, breathing, leaving }: FanPose) => (
  <div
    aria-hidden
    data-slot="fan"
    data-breathing={breathing}
    data-leaving={leaving}
    className="fan"
    style={{ '--open': leaving ? 0 : open } as CSSProperties}
  >
    {BLADES.map((blade) => (
      <div
        key={blade}
        className="fan-blade"
        data-state={blade < filled ? undefined : blade === filled ? 'next' : 'coming'}
      />
    ))}
  </div>
)
