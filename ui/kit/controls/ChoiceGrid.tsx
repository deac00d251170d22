import { PresetToggleGroup } from './PresetToggleGroup'

/** For a group of presets that doesn't fit in a row. */
export const IN_COLUMNS =
  'grid w-full grid-cols-[repeat(auto-fill,minmax(7rem,1fr))] gap-1.5 *:border-input/50 *:px-1'

interface ChoiceGridProps<Kind extends string> {
  label: string
  kinds: readonly Kind[]
  /** Undefined while there is none. */
  value: Kind | undefined
  textOf(kind: Kind | 'none'): string
  onSelect(kind: Kind | undefined): void
}

/** One of several kinds, or none. */
export const ChoiceGrid = <Kind extends string>(props: ChoiceGridProps<Kind>) => {
  const { label, kinds, value, textOf, onSelect } = props
  return (
    <PresetToggleGroup<Kind | 'none'>
      aria-label={label}
      className={IN_COLUMNS}
      value={value ?? 'none'}
      presets={[...kinds, 'none' as const].map((kind) => ({ value: kind, label: textOf(kind) }))}
      onSelect={(kind) => onSelect(kind === 'none' ? undefined : kind)}
    />
  )
}
