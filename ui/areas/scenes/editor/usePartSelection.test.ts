import { act, useState } from 'react'
import { expect, test } from 'vitest'
import { buildSceneSegments } from '../../../../common/scenes/edits'
import { renderHook } from '../../../testing/render'
import { usePartSelection } from './usePartSelection'

test('a part stays chosen whatever happens to its number', async () => {
  const hook = await renderHook(() => {
    const [cuts, setCuts] = useState([2, 4, 6])
    const segments = buildSceneSegments(cuts, 0, 10, [])
    return { setCuts, ...usePartSelection({ segments, seek: () => {} }) }
  })
  const cutAt = async (...cuts: number[]) => {
    await act(async () => hook.current.setCuts(cuts))
    return [hook.current.selectedIndex, hook.current.editingIndex]
  }
  await act(async () => {
    hook.current.setSelected(0)
    hook.current.handleEditSegment(2)
  })
  expect(await cutAt(2, 4, 4.5)).toEqual([0, 2]) // its end is dragged
  expect(await cutAt(1, 2, 4, 4.5)).toEqual([1, 3])
  expect(await cutAt(4, 4.5)).toEqual([0, 1])
  expect(await cutAt()).toEqual([0, 0])
})
