/*
 * Drives the tray's quit item on a recorded desktop, where each message box stays open until the
 * test answers it with a button number.
 */
import { expect, test, vi } from 'vitest'
import { recordingDesktop } from '../tests/support/recordingDesktop'
import { createTray } from './lifecycle'

test('"Quit" that is pressed again brings its question forward, and asks no other', async () => {
  const { desktop, pressTrayItem } = recordingDesktop()
  const answers: ((button: number) => void)[] = []
  desktop.messageBox = () => new Promise((resolve) => answers.push(resolve))
  const window = { showQuestion: vi.fn(), isSaved: async () => true }
  const quit = vi.fn()
  await createTray({ desktop, window } as never, '', quit)
  const press = () => pressTrayItem('Thoát ứng dụng · Quit')

  const first = press()
  // This press settles while the first still waits, since it just shows the open question;
  // awaiting `first` here would hang.
  await press()
  expect([answers.length, window.showQuestion.mock.calls.length]).toEqual([1, 1])
  answers[0]?.(1)
  await first
  expect(quit).not.toHaveBeenCalled()

  const next = press()
  answers[1]?.(0)
  await next
  expect(quit).toHaveBeenCalled()
})
