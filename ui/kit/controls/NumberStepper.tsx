import { useTranslation } from 'react-i18next'
import {
  NumberField,
  NumberFieldDecrement,
  NumberFieldGroup,
  NumberFieldIncrement,
  NumberFieldInput,
} from './NumberField'

export interface NumberStepperProps {
  /** Null shows an empty field. */
  value: number | null
  /** Gets finite numbers only: clearing the field leaves the caller's value as it was. */
  onChange(value: number): void
  onBlur?(): void
  /** Told once the user has finished, also with Enter. */
  onCommit?(value: number): void
  min?: number
  max?: number
  step?: number
  id?: string
  className?: string
  disabled?: boolean
  'aria-label'?: string
}

export const NumberStepper = ({
  onChange,
  onBlur,
  onCommit,
  step = 1,
  className = 'w-36 shrink-0',
  'aria-label': label,
  ...props
}: NumberStepperProps) => (
  <NumberField
    step={step}
    className={className}
    onValueChange={(value) => {
      if (value !== null && Number.isFinite(value)) onChange(value)
    }}
    onValueCommitted={(value) => {
      if (value !== null) onCommit?.(value)
    }}
    {...props}
  >
    <NumberFieldGroup>
      <NumberFieldDecrement name={label} />
      <NumberFieldInput
        aria-label={label}
        aria-roledescription={useTranslation().t('common.numberField')}
        onBlur={onBlur}
        onKeyDown={({ key, currentTarget }) => {
          if (onCommit && key === 'Enter') currentTarget.blur()
        }}
      />
      <NumberFieldIncrement name={label} />
    </NumberFieldGroup>
  </NumberField>
)
