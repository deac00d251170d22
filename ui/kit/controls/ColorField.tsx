interface ColorFieldProps {
  label: string
  /** As "#rrggbb". */
  value: string
  /** Told for every colour that the user passes on the way. */
  onChange(color: string): void
  /** The user has left the field. */
  onLeave?(): void
}

export const ColorField = ({ label, value, onChange, onLeave }: ColorFieldProps) => (
  <label className="flex min-h-7 cursor-pointer items-center justify-between gap-3 text-sm">
    {label}
    <input
      type="color"
      className="focus-ring h-7 w-11 shrink-0 cursor-pointer rounded-md border border-input bg-transparent p-0.5 [&::-webkit-color-swatch-wrapper]:p-0 [&::-webkit-color-swatch]:rounded-sm [&::-webkit-color-swatch]:border-0"
      value={value}
      onChange={({ currentTarget }) => onChange(currentTarget.value.toUpperCase())}
      onBlur={onLeave}
    />
  </label>
)
