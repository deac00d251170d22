import { useId, useState } from 'react'
import { Input } from '../kit/controls/Input'
import { Label } from '../kit/controls/Label'
import { formatTimecode, parseTimecode } from './times'

interface TimeFieldProps {
  label: string
  /** In seconds, as are the limits. */
  value: number
  min: number
  max: number
  disabled?: boolean
  /** Gets a time within the limits. */
  onCommit(seconds: number): void
}

/** A time to type. It counts on Enter or when the user goes on; Escape brings back the old one. */
export function TimeField({ label, value, min, max, disabled, onCommit }: TimeFieldProps) {
  const id = useId()
  const shown = formatTimecode(value)
  const [typed, setTyped] = useState<string | null>(null)

  function commit() {
    const seconds = typed === null || typed === shown ? null : parseTimecode(typed)
    setTyped(null)
    if (seconds !== null) onCommit(Math.min(Math.max(seconds, min), max))
  }
  return (
    <div className="flex items-center gap-2">
      <Label htmlFor={id}>{label}</Label>
      <Input
        id={id}
        size="sm"
        className="w-22 tabular-nums"
        disabled={disabled}
        value={typed ?? shown}
        onFocus={({ currentTarget }) => currentTarget.select()} // what is typed replaces it
        onChange={({ currentTarget }) => setTyped(currentTarget.value)}
        onBlur={commit}
        onKeyDown={(event) => {
          if (event.key === 'Enter') commit()
          if (event.key !== 'Escape' || typed === null) return
          event.stopPropagation() // else it would close the editor as well
          setTyped(null)
        }}
      />
    </div>
  )
}
