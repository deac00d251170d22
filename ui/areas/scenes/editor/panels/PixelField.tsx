import { type KeyboardEvent, useReducer, useRef } from 'react'
import { flushSync } from 'react-dom'
import {
  NumberField,
  NumberFieldGroup,
  NumberFieldInput,
} from '../../../../kit/controls/NumberField'

interface PixelFieldProps {
  label: string
  /** 0 while it isn't known. */
  value: number
  max: number
  disabled: boolean
  /** Told once the user has finished. */
  onCommit(value: number): void
}

/** One side of a picture. It counts on Enter or when the user goes on; Escape brings back the old one. */
export function PixelField({ label, value, max, disabled, onCommit }: PixelFieldProps) {
  const edit = useRef<'typed' | 'taken back' | null>(null)
  const [, drawAgain] = useReducer((count: number) => count + 1, 0)

  function onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
    const isTakenBack = event.key === 'Escape' && edit.current === 'typed'
    if (!isTakenBack && event.key !== 'Enter') return
    event.stopPropagation() // Escape would close the editor as well
    if (isTakenBack) edit.current = 'taken back'
    event.currentTarget.blur() // the field goes by what was typed only then
    edit.current = null
    flushSync(drawAgain) // the old size is no new value
    event.currentTarget.focus()
  }
  return (
    <NumberField
      className="w-20"
      value={value || null}
      min={2}
      max={max}
      step={2}
      disabled={disabled || max === 0}
      onValueChange={(_, details) => {
        if (edit.current === 'taken back') details.cancel()
        else edit.current = 'typed'
      }}
      onValueCommitted={(typed) => {
        edit.current = null
        if (typed !== null && typed !== value) onCommit(typed)
      }}
    >
      <NumberFieldGroup>
        <NumberFieldInput aria-label={label} onKeyDown={onKeyDown} />
      </NumberFieldGroup>
    </NumberField>
  )
}
