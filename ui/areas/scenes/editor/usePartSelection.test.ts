/*
 * Drives the hook through changed cuts and through presses, and reads after each step which part
 * is selected and which is edited on its own. The first test holds the cuts in state, so that the
 * parts change under a living selection. The second keeps the parts fixed and watches when the
 * hook seeks.
 */
import { act, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { buildSceneSegments } from '../../../../common/scenes/edits'
import { renderHook } from '../../../testing/render'
import { usePartSelection } from './usePartSelection'

test('a part stays chosen whatever happens to its number', async () => {
  const hook = await renderHook(() => {
    const [cuts, setCuts] = useState([2, 4, 6])
    const segments = buildSceneSegments(cuts, 0, 10, [])
    // Without cuts one part is left. This then turns false, and the hook stops editing a part on
    // its own.
    const hasParts = segments.length > 1
    return { setCuts, ...usePartSelection({ segments, segmentIndex: 0, hasParts, seek: () => {} }) }
  })
  const cutAt = async (...cuts: number[]) => {
    await act(async () => hook.current.setCuts(cuts))
    return [hook.current.selectedIndex, hook.current.editingIndex]
  }
  await act(async () => hook.current.setSelected(2))
  expect(await cutAt(2, 4, 4.5)).toEqual([2, null]) // its end is dragged
  await act(async () => hook.current.handleEditSegment(2))
  // The dragged end made the part 4 to 4.5, so its remembered middle went from 5 to 4.25. With one
  // more part before it, that time finds it at index 3.
  expect(await cutAt(1, 2, 4, 4.5)).toEqual([3, 3])
  expect(await cutAt(4, 4.5)).toEqual([1, 1])
  // The only part, 0 to 10, contains 4.25 and is remembered by its own middle, 5. The next cut at
  // 5 therefore selects the second part.
  expect(await cutAt()).toEqual([0, null])
  expect(await cutAt(5)).toEqual([1, null]) // the whole video was meant meanwhile
})

test('the tools change the whole video until the selected part is chosen, and then whichever is', async () => {
  const segments = buildSceneSegments([2, 4, 6], 0, 10, [])
  const seek = vi.fn()
  const hook = await renderHook(() =>
    usePartSelection({ segments, segmentIndex: 2, hasParts: true, seek }),
  )
  const press = async (how: keyof typeof hook.current, index: number | null) => {
    await act(async () => (hook.current[how] as (index: number | null) => void)(index))
    return [hook.current.selectedIndex, hook.current.editingIndex]
  }
  expect(await press('handleFocusSegment', 1)).toEqual([1, null])
  expect(await press('handleEditSegment', 1)).toEqual([1, 1])
  expect(await press('setSelected', 3)).toEqual([3, 3])
  expect(await press('handleEditSegment', null)).toEqual([3, null])
  // The presses above sought to other parts; those calls must not count below.
  seek.mockClear()
  expect(await press('handleEditSegment', 2)).toEqual([2, 2])
  expect(seek).not.toHaveBeenCalled() // the user is there already
})
