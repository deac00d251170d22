/*
 * Shows counts up to 99 exactly, higher ones as "99+", and nothing for zero.
 */
import { Badge } from '../controls/Badge'

export const UnreadBadge = ({ count }: { count: number }) =>
  count > 0 && (
    <Badge variant="destructive" className="rounded-full px-1 font-bold">
      {count > 99 ? '99+' : count}
    </Badge>
  )
