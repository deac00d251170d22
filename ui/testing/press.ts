import { act } from 'react'
import { expect } from 'vitest'

/** Presses the button, link or menu item with this text or label, once it is there. */
export async function press(text: string): Promise<void> {
  const find = () =>
    Array.from(document.querySelectorAll<HTMLElement>('button, a, [role=menuitem]')).find(
      (element) => element.textContent === text || element.getAttribute('aria-label') === text,
    )
  await expect.poll(find, { message: text }).toBeDefined()
  await act(async () => find()?.click())
}
