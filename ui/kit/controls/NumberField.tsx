/*
 * Dresses the parts of the headless number field, to be put together by the caller. The root sets
 * the language in which numbers are read and written, and marks its size as data-size. The step
 * buttons and the input take their measures from that mark through the group named "number", so
 * they belong inside a NumberField.
 */
import { NumberField as Headless } from '@base-ui/react/number-field'
import { Minus, Plus } from 'lucide-react'
import { type ComponentProps, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../cn'
import { labelFor } from '../format'
import { type PartProps, styled } from '../styled'

type NumberFieldProps = PartProps<typeof Headless.Root> & {
  size?: 'sm' | 'default' | 'lg'
}

/**
 * The props come last, so a caller's format replaces the one below as a whole: it must turn off
 * grouping for Vietnamese itself.
 */
export function NumberField({ id, size = 'default', className, ...props }: NumberFieldProps) {
  const ownId = useId()
  const { i18n } = useTranslation()
  return (
    <Headless.Root
      id={id ?? ownId}
      data-slot="number-field"
      data-size={size}
      className={cn('group/number flex w-full flex-col gap-2', className)}
      locale={i18n.language}
      // Vietnamese writes 1,5, but number pads have a dot. As a mark of thousands it would make 15
      // of 1.5.
      format={{ useGrouping: i18n.language !== 'vi' }}
      {...props}
    />
  )
}

export const NumberFieldGroup = styled(
  Headless.Group,
  'number-field-group',
  'field-frame justify-between',
)

const STEP =
  'disabled-look touch-area control-icons flex shrink-0 cursor-pointer items-center justify-center px-[11px] transition-colors hover:bg-accent group-data-[size=sm]/number:px-[9px]'
/**
 * Rounds only its outer corners, at the start of the frame; its counterpart does so at the end.
 */
const Decrement = styled(
  Headless.Decrement,
  'number-field-decrement',
  `${STEP} rounded-s-[calc(var(--radius-lg)-1px)]`,
)
const Increment = styled(
  Headless.Increment,
  'number-field-increment',
  `${STEP} rounded-e-[calc(var(--radius-lg)-1px)]`,
)

interface StepProps extends ComponentProps<typeof Decrement> {
  /** What they change. */
  name?: string
}

/**
 * The button shows an icon alone, so its name has to come from aria-label.
 */
export const NumberFieldDecrement = ({ name, ...props }: StepProps) => (
  <Decrement aria-label={labelFor(useTranslation().t('common.decrease'), name)} {...props}>
    <Minus />
  </Decrement>
)

export const NumberFieldIncrement = ({ name, ...props }: StepProps) => (
  <Increment aria-label={labelFor(useTranslation().t('common.increase'), name)} {...props}>
    <Plus />
  </Increment>
)

/**
 * From the sm breakpoint on, each size is 4px lower: 34 becomes 30, lg goes from 38 to 34 and sm
 * from 30 to 26.
 */
const Input = styled(
  Headless.Input,
  'number-field-input',
  'h-[34px] w-full min-w-0 grow bg-transparent text-center tabular-nums outline-none group-data-[size=lg]/number:h-[38px] group-data-[size=sm]/number:h-[30px] sm:h-[30px] sm:group-data-[size=lg]/number:h-[34px] sm:group-data-[size=sm]/number:h-[26px]',
)

/**
 * An onFocus from the caller replaces the selecting.
 */
export const NumberFieldInput = (props: ComponentProps<typeof Input>) => (
  // Else who types 20 into a field with 10 has 1020.
  <Input onFocus={({ currentTarget }) => currentTarget.select()} {...props} />
)
