import type { KeyboardEvent } from 'react'

/** Which step the user asks for with these keys, in a field that can't take it itself. */
export function stepOf({ key, ctrlKey, metaKey, shiftKey }: KeyboardEvent) {
  const letter = key.toLowerCase()
  if (!(ctrlKey || metaKey) || !['z', 'y'].includes(letter)) return null
  return letter === 'y' || shiftKey ? 'redo' : 'undo'
}
