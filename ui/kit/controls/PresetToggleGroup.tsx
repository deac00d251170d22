/*
 * A group of toggles of which at most one is pressed, as the parent's value says. The toggles know
 * strings only: values are turned into strings on the way in, and matched with the presets on the
 * way out to regain their type.
 */
import type { LucideIcon } from 'lucide-react'
import type { ComponentProps } from 'react'
import { ToggleGroup, ToggleGroupItem } from './Toggle'

export interface Preset<Value extends string | number> {
  /**
   * Must be unique as a string too: 1 and "1" would be the same toggle.
   */
  value: Value
  label: string
  /** Seen in place of the label, which is its tooltip then. */
  icon?: LucideIcon
  disabled?: boolean
}

interface PresetToggleGroupProps<Value extends string | number> {
  /** Null when none is chosen. */
  value: Value | null
  presets: readonly Preset<Value>[]
  /** Not called for the preset that is chosen already. */
  onSelect(value: NoInfer<Value>): void
  disabled?: boolean
  size?: ComponentProps<typeof ToggleGroup>['size']
  className?: string
  'aria-label'?: string
}

export const PresetToggleGroup = <Value extends string | number>({
  value,
  presets,
  onSelect,
  ...props
}: PresetToggleGroupProps<Value>) => (
  <ToggleGroup
    value={value === null ? [] : [String(value)]}
    onValueChange={([chosen]) => {
      // Pressing the chosen toggle again empties the list, so nothing is found and the parent
      // isn't told.
      const preset = presets.find((one) => String(one.value) === chosen)
      // Asks for the preset and not for its value, which may be 0.
      if (preset) onSelect(preset.value)
    }}
    {...props}
  >
    {presets.map(({ value, label, icon: Icon, disabled }) => (
      <ToggleGroupItem
        key={value}
        value={String(value)}
        disabled={disabled}
        {...(Icon && { 'aria-label': label, title: label })}
      >
        {Icon ? <Icon /> : label}
      </ToggleGroupItem>
    ))}
  </ToggleGroup>
)
