import type { CSSProperties } from 'react'

/** From the last frame to the one in front. */
const FRAMES = ['split', 'titled', 'close', 'plain']

export interface FanPose {
  /** From 0, a single frame, to 1. */
  open?: number
  /** So many frames have their picture; the next one is on its way. */
  filled?: number
  /** For as long as the application waits for somebody. */
  breathing?: boolean
}

/** The application's picture. It fills its parent, which is a `fan-stage`. */
export const Fan = ({ open = 1, filled = FRAMES.length, breathing = false }: FanPose) => (
  <div
    aria-hidden
    data-slot="fan"
    data-breathing={breathing}
    className="fan"
    style={{ '--open': open } as CSSProperties}
  >
    {FRAMES.map((frame, index) => {
      const blade = FRAMES.length - 1 - index
      const state = blade < filled ? undefined : blade === filled ? 'next' : 'coming'
      return (
        <div
          key={frame}
          className="fan-blade"
          data-state={state}
          style={{ '--blade': blade } as CSSProperties}
        >
          <img src={`/fan/${frame}.svg`} alt="" />
        </div>
      )
    })}
  </div>
)
