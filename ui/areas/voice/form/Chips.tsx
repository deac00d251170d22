/*
 * Shows options as a row of radio buttons that can also be cleared. A new choice is reported by
 * the group, while a press on the chosen option is noticed by the option itself, because a radio
 * group reports nothing when its value stays the same.
 */
import { Radio } from '@base-ui/react/radio'
import { Check } from 'lucide-react'
import { RadioGroup } from '../../../kit/controls/RadioGroup'

interface ChipsProps<Value extends string | number> {
  /** Null when none is chosen. */
  value: Value | null
  /**
   * Values must differ, as they serve as React keys too.
   */
  options: readonly { value: Value; label: string }[]
  /**
   * Reaches the group through the remaining props, along with the labels for screen readers.
   */
  disabled: boolean
  onSelect(value: Value): void
  /** For a press on the chosen one. */
  onClear?(): void
  'aria-label'?: string
  'aria-labelledby'?: string
}

/** A choice among a few short words. */
export const Chips = <Value extends string | number>(props: ChipsProps<Value>) => {
  const { value, options, onSelect, onClear, ...group } = props
  // A null from the group is held back, so onSelect always gets a real option.
  return (
    <RadioGroup
      value={value}
      onValueChange={(chosen) => chosen !== null && onSelect(chosen)}
      className="flex-row flex-wrap gap-1.5"
      {...group}
    >
      {options.map((option) => (
        <Radio.Root
          key={option.value}
          value={option.value}
          nativeButton
          render={<button type="button" />}
          onClick={() => option.value === value && onClear?.()}
          className="focus-ring disabled-look touch-area relative h-8 rounded-lg border border-input/50 px-3 font-medium text-sm transition-colors hover:bg-accent/50 data-checked:border-primary data-checked:bg-primary/8 data-checked:ps-5 data-checked:pe-1"
        >
          {option.label}
          <Radio.Indicator className="absolute inset-y-0 start-1.5 grid place-items-center text-primary">
            <Check className="size-3" strokeWidth={3} />
          </Radio.Indicator>
        </Radio.Root>
      ))}
    </RadioGroup>
  )
}
