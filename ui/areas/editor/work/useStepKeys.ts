import { type ChangeEvent, type FocusEvent, type KeyboardEvent, useState } from 'react'
import { flushSync } from 'react-dom'
import { makeTypingSteps } from './typingSteps'

type Field = HTMLTextAreaElement

/** Which step the user asks for with these keys. */
function stepOf({ key, ctrlKey, metaKey, shiftKey }: KeyboardEvent) {
  const letter = key.toLowerCase()
  if (!(ctrlKey || metaKey) || !['z', 'y'].includes(letter)) return null
  return letter === 'y' || shiftKey ? 'redo' : 'undo'
}

interface SteppedField {
  text: string
  write(text: string): void
  /** What the keys do as long as nothing has been typed. */
  stepOfVideo(step: 'undo' | 'redo', field: Field): void
  onLeave?(): void
}

/**
 * Ctrl+Z and Ctrl+Y in a field belong to what is typed there, until the user leaves it. The browser's own steps are
 * no help: once the field has none left, they change other fields.
 */
export function useStepKeys({ text, write, stepOfVideo, onLeave }: SteppedField) {
  const [typing, setTyping] = useState(makeTypingSteps)
  const endTyping = () => setTyping(makeTypingSteps)
  const stepKeys = {
    onChange({ currentTarget: { value, selectionStart } }: ChangeEvent<Field>) {
      typing.note(text, { text: value, caret: selectionStart })
      write(value)
    },
    onKeyDown(event: KeyboardEvent<Field>) {
      const step = stepOf(event)
      if (!step) return
      event.preventDefault()
      const field = event.currentTarget
      const typed = typing.take(step)
      if (!typed) return stepOfVideo(step, field)
      flushSync(() => write(typed.text))
      field.setSelectionRange(typed.caret, typed.caret)
    },
    onBlur({ currentTarget }: FocusEvent<Field>) {
      if (currentTarget === document.activeElement) return // only the window has been left
      endTyping()
      onLeave?.()
    },
  }
  return { stepKeys, endTyping }
}
