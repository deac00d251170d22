import { format } from 'date-fns'
import type { DriveItem } from '../../../../common/drive'

/** By the user's own days; the newest day and the newest item come first. */
export function groupDriveItemsByDay(items: DriveItem[]): Map<string, DriveItem[]> {
  const days = new Map<string, DriveItem[]>()
  for (const item of items.toSorted((one, other) => other.created_at - one.created_at)) {
    const day = format(item.created_at, 'yyyy-MM-dd')
    days.set(day, [...(days.get(day) ?? []), item])
  }
  return days
}
