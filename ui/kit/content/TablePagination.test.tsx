/*
 * Checks the window of page numbers on its own, then the drawn pagination: its range, its buttons
 * and the page it asks for.
 */
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from '../../testing/render'
import { pageWindow, TablePagination } from './TablePagination'

// Pages 3 and 8 of 10 are the outermost that still stand in the middle of five.
test.each([
  [1, 3, [1, 2, 3]],
  [3, 10, [1, 2, 3, 4, 5]],
  [4, 10, [2, 3, 4, 5, 6]],
  [8, 10, [6, 7, 8, 9, 10]],
])('on page %i of %i it offers %j', (page, pages, offered) => {
  expect(pageWindow(page, pages)).toEqual(offered)
})

test('names the rows of the last page and leads back from it', async () => {
  const onPageChange = vi.fn()
  const shown = await render(
    <TablePagination
      currentPage={3}
      totalPages={3}
      total={45}
      pageSize={20}
      onPageChange={onPageChange}
    />,
  )
  const buttons = [...shown.querySelectorAll('button')]
  // Two full pages of 20 come before, so the range starts at 41, and it ends at the total instead
  // of 60.
  expect(shown.textContent).toContain('41-45 / 45')
  // In order: previous, 1, 2, 3, next.
  expect(buttons.map(({ disabled }) => disabled)).toEqual([false, false, false, false, true])
  await act(async () => buttons[0]?.click())
  expect(onPageChange).toHaveBeenCalledWith(2)
})

test('draws nothing for a single page', async () => {
  const shown = await render(
    <TablePagination
      currentPage={1}
      totalPages={1}
      total={9}
      pageSize={20}
      onPageChange={vi.fn()}
    />,
  )
  expect(shown.innerHTML).toBe('')
})
