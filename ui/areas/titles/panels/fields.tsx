import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import { clampNumber } from '../../../../common/configValues'
import { Checkbox } from '../../../kit/controls/Checkbox'
import { NumberStepper } from '../../../kit/controls/NumberStepper'
import {
  Select,
  SelectItem,
  SelectPopup,
  SelectTrigger,
  SelectValue,
} from '../../../kit/overlays/Select'

// The settings of titles: a label, and beside it what changes the value at once.

export const FieldRow = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="flex min-h-7 items-center justify-between gap-3 text-sm">
    <span className="min-w-0">{label}</span>
    {children}
  </div>
)

interface FieldProps<Value> {
  label: string
  value: Value
  onChange(value: Value): void
}

export function CheckboxField({ label, value, onChange }: FieldProps<boolean>) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the checkbox is one
    <label className="flex min-h-7 cursor-pointer items-center gap-2 text-sm">
      <Checkbox checked={value} onCheckedChange={onChange} />
      {label}
    </label>
  )
}

type SecondsFieldProps = FieldProps<number> & { min?: number; max: number }

/** Layers follow a new time. So it counts once it is complete: on the way to 12, the user types a 1. */
export function SecondsField(props: SecondsFieldProps) {
  const { label, min = 0, max, value, onChange } = props
  const [typed, setTyped] = useState<number | null>(null)
  function commit(seconds: number) {
    setTyped(null)
    if (seconds !== value) onChange(seconds)
  }
  // A press on another layer takes the field away before that hears that the user has left it.
  const commitRest = useEffectEvent(() => {
    if (typed !== null) commit(clampNumber(typed, min, max, value))
  })
  useEffect(() => () => commitRest(), [])
  return (
    <FieldRow label={label}>
      <NumberStepper
        aria-label={label}
        className="w-30 shrink-0"
        step={0.5}
        min={min}
        max={max}
        value={typed ?? value}
        onChange={setTyped}
        onCommit={commit}
      />
    </FieldRow>
  )
}

interface SelectFieldProps<Value> extends FieldProps<Value> {
  options: { value: Value; label: string }[]
}

export function SelectField<Value extends string | number>(props: SelectFieldProps<Value>) {
  const { label, value, options, onChange } = props
  return (
    <FieldRow label={label}>
      <Select
        items={options}
        value={value}
        onValueChange={(chosen) => chosen !== null && onChange(chosen)}
      >
        <SelectTrigger size="sm" className="w-40 min-w-0 shrink-0" aria-label={label}>
          <SelectValue />
        </SelectTrigger>
        <SelectPopup>
          {options.map((option) => (
            <SelectItem key={option.value} value={option.value}>
              {option.label}
            </SelectItem>
          ))}
        </SelectPopup>
      </Select>
    </FieldRow>
  )
}
