import { vi } from 'vitest'

class Context {
  font = ''
  measureText = (text: string) => ({
    width: (text.length * Number(/ (\d+(?:\.\d+)?)px/.exec(this.font)?.[1])) / 2,
  })
}

/** Has texts measured, which the simulated document can't: all letters are half as wide as high. */
export const measureLetters = () =>
  vi.stubGlobal(
    'OffscreenCanvas',
    class {
      getContext = () => new Context()
    },
  )
