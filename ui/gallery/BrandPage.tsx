/*
 * Shows the brand parts side by side for checking by eye: the mark at five pixel sizes, the logo
 * at three heights, the fan in its poses, and confetti fired by a button. The page keeps no state.
 */
import { Fan } from '../kit/brand/Fan'
import { fireConfetti } from '../kit/brand/fireConfetti'
import { Logo } from '../kit/brand/Logo'
import { Button } from '../kit/controls/Button'
import { Sample, Samples } from './Sample'

/**
 * Each entry is spread onto the fan as its props, and the empty one leaves them all unset. The
 * JSON text of an entry is its React key, so no two entries may be equal.
 */
const POSES = [{ open: 0 }, { open: 0.5 }, {}, { filled: 2.5 }] as const

/** Mark, name and fan, for whoever draws something that carries them. */
export const BrandPage = () => (
  <Samples title="Brand">
    <Sample title="Mark">
      {[200, 64, 32, 24, 16].map((size) => (
        <img key={size} src="/icon.svg" alt="" width={size} height={size} />
      ))}
    </Sample>
    <Sample title="Logo">
      <Logo className="h-16" />
      <Logo className="h-8" />
      <Logo className="h-4" />
    </Sample>
    <Sample title="Fan">
      {POSES.map((pose) => (
        <div key={JSON.stringify(pose)} className="fan-stage h-60 w-80 rounded-xl border">
          <Fan {...pose} />
        </div>
      ))}
    </Sample>
    <Sample title="Confetti">
      <Button
        onClick={() =>
          fireConfetti({
            particleCount: 100,
            spread: 70,
            origin: { x: 0.5, y: 0.6 },
            colors: ['#d3159f', '#72b52c'],
          })
        }
      >
        Fire
      </Button>
    </Sample>
  </Samples>
)
