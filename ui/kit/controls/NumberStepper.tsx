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
    {...props}
  >
    <NumberFieldGroup>
      <NumberFieldDecrement />
      <NumberFieldInput
        aria-label={label}
        aria-roledescription={useTranslation().t('common.numberField')}
        onBlur={onBlur}
      />
      <NumberFieldIncrement />
    </NumberFieldGroup>
  </NumberField>
)
