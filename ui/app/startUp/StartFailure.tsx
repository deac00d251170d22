import { CircleAlert } from 'lucide-react'
import type { FanPose } from '../../kit/brand/Fan'
import { Button } from '../../kit/controls/Button'
import { StartHint, StartScreen, StartTitle } from './StartScreen'

interface StartFailureProps {
  title: string
  hint: string
  retryLabel: string
  onRetry(): void
  fan: FanPose
}

/** The start can't go on, and the user can only try again. */
export const StartFailure = ({ title, hint, retryLabel, onRetry, fan }: StartFailureProps) => (
  <StartScreen fan={fan}>
    <CircleAlert aria-hidden className="mb-4 size-9 text-destructive-foreground" />
    <StartTitle>{title}</StartTitle>
    <StartHint>{hint}</StartHint>
    <Button size="xl" className="mt-8" onClick={onRetry}>
      {retryLabel}
    </Button>
  </StartScreen>
)
