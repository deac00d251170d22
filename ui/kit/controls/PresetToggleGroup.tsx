import { ToggleGroup, ToggleGroupItem } from './Toggle'

export interface Preset<Value extends string | number> {
  value: Value
  label: string
  disabled?: boolean
}

interface PresetToggleGroupProps<Value extends string | number> {
  /** Null when none is chosen. */
  value: Value | null
  presets: readonly Preset<Value>[]
  /** Not called for the preset that is chosen already. */
  onSelect(value: NoInfer<Value>): void
  disabled?: boolean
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
      const preset = presets.find((one) => String(one.value) === chosen)
      if (preset) onSelect(preset.value)
    }}
    {...props}
  >
    {presets.map((preset) => (
      <ToggleGroupItem key={preset.value} value={String(preset.value)} disabled={preset.disabled}>
        {preset.label}
      </ToggleGroupItem>
    ))}
  </ToggleGroup>
)
