import { PresetToggleGroup } from './PresetToggleGroup'

interface ChoiceGridProps<Kind extends string> {
  label: string
  kinds: readonly Kind[]
  /** Undefined while there is none. */
  value: Kind | undefined
  textOf(kind: Kind | 'none'): string
  onSelect(kind: Kind | undefined): void
}

/** One of several kinds, or none, in two columns. */
export const ChoiceGrid = <Kind extends string>(props: ChoiceGridProps<Kind>) => {
  const { label, kinds, value, textOf, onSelect } = props
  return (
    <PresetToggleGroup<Kind | 'none'>
      aria-label={label}
      className="grid w-full grid-cols-2"
      value={value ?? 'none'}
      presets={[...kinds, 'none' as const].map((kind) => ({ value: kind, label: textOf(kind) }))}
      onSelect={(kind) => onSelect(kind === 'none' ? undefined : kind)}
    />
  )
}
