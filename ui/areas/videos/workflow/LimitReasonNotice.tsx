import { TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { cn } from '../../../kit/cn'
import { Alert, AlertDescription, AlertTitle } from '../../../kit/content/Alert'
import { selectEstimatable } from '../work/pools'
import { explainStopReason } from './limitReason'
import { useBatch, useMediaPool } from './videoWorkflow'

/** With fewer videos to be had, the user learns why. */
const PLENTY = 10

/** Why there can't be more videos, where the planner knows. */
export function LimitReasonNotice() {
  const { t } = useTranslation()
  const pools = useMediaPool((context) => context.pools)
  const reason = useBatch(({ context }) => context.maxOutputReason)
  const max = useBatch(({ context }) => context.maxOutputCount) ?? 0
  if (!reason || max >= PLENTY) return null
  const { title, lines, fixes } = explainStopReason(t, reason, max, selectEstimatable(pools))
  return (
    <Alert
      variant="warning"
      role="note"
      aria-label={title}
      className={cn('px-2.5 py-2', max > 0 && 'text-xs')}
    >
      <TriangleAlert aria-hidden />
      {/* How many there can be stands beside the number that is wanted. */}
      {max === 0 && <AlertTitle aria-hidden>{title}</AlertTitle>}
      <AlertDescription className="gap-0.5 text-foreground text-xs">
        <ul className="grid gap-0.5">
          {lines.map((line) => (
            <li key={line}>{line}</li>
          ))}
        </ul>
        {fixes.map((fix) => (
          <p key={fix}>{fix}</p>
        ))}
      </AlertDescription>
    </Alert>
  )
}
