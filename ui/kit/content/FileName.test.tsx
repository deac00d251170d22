/*
 * Renders `FileName` and checks where its two inner spans divide the name. The second name has 17
 * characters, the emoji counted as one, so the cut falls at 17 - 12 = 5.
 */
import { expect, test } from 'vitest'
import { render } from '../../testing/render'
import { FileName } from './FileName'

test.each([
  ['clip.mp4', ['clip.', 'mp4']],
  ['sale 🔥 váy đỏ.mp4', ['sale ', '🔥 váy đỏ.mp4']],
  ['đẹp quá xinh 2.mp4'.normalize('NFD'), ['đẹp qu', 'á xinh 2.mp4']], // as a Mac writes it
])('"%s" is cut between characters only', async (name, parts) => {
  const screen = await render(<FileName>{name}</FileName>)
  expect([...screen.querySelectorAll('span span')].map((part) => part.textContent)).toEqual(parts)
  expect(screen.textContent).toBe(name.normalize())
})
