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

/** One side of a picture. */
export const PixelField = ({ label, value, max, disabled, onCommit }: PixelFieldProps) => (
  <NumberField
    className="w-20"
    value={value || null}
    min={2}
    max={max}
    step={2}
    disabled={disabled || max === 0}
    onValueCommitted={(typed) => {
      if (typed !== null && typed !== value) onCommit(typed)
    }}
  >
    <NumberFieldGroup>
      <NumberFieldInput aria-label={label} />
    </NumberFieldGroup>
  </NumberField>
)
