/*
 * Puts one item a millisecond before a local midnight, one at it and one after, and checks how
 * days and items are ordered.
 */
import { expect, test } from 'vitest'
import type { DriveItem } from '../../../../common/drive'
import { groupDriveItemsByDay } from './groupDriveItemsByDay'

test("days are the user's own, the newest first", () => {
  const midnight = new Date(2026, 4, 3).getTime()
  const items = [-1, 0, 1].map((after) => ({ created_at: midnight + after }) as DriveItem)
  const [before, first, later] = items
  expect(Array.from(groupDriveItemsByDay(items))).toEqual([
    ['2026-05-03', [later, first]],
    ['2026-05-02', [before]],
  ])
})
