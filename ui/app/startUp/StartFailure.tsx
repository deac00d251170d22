import { CircleAlert } from 'lucide-react'
import { Button } from '../../kit/controls/Button'
import { StartHint, StartScreen, StartTitle } from './StartScreen'

interface StartFailureProps {
  title: string
  hint: string
  /** The failure's own words, for those who can help. */
  detail: string | null
  retryLabel: string
  onRetry(): void
  filled: number
}

/** The start can't go on, and the user can only try again. */
export const StartFailure = ({ title, hint, detail, retryLabel, ...props }: StartFailureProps) => (
  <StartScreen filled={props.filled}>
    <CircleAlert aria-hidden className="mb-4 size-9 text-destructive-foreground" />
    <StartTitle>{title}</StartTitle>
    <StartHint>{hint}</StartHint>
    {detail && (
      <p className="mt-3 wrap-anywhere max-w-96 text-muted-foreground text-xs">{detail}</p>
    )}
    <Button size="xl" className="mt-8" onClick={props.onRetry}>
      {retryLabel}
    </Button>
  </StartScreen>
)
