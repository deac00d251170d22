import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { cn } from '../cn'
import { Slider } from './Slider'

export interface SliderFieldProps
  extends Pick<ComponentProps<typeof Slider>, 'id' | 'min' | 'max' | 'step' | 'format'> {
  label: string
  value: number
  /** Stands directly behind the value, such as "×". */
  unit?: string
  /** The label, the slider and the value stand on one line. */
  isRow?: boolean
  onChange(value: number): void
  /** The user has let go of the slider, or of the key that moved it. */
  onRelease?(): void
}

/** A slider with its label and its value, which stand above it or beside it. */
export const SliderField = (props: SliderFieldProps) => {
  const { label, value, format, unit = '', isRow, onChange, onRelease, ...slider } = props
  const { language } = useTranslation().i18n
  const shown = `${value.toLocaleString(language, format)}${unit}`
  return (
    <Slider
      aria-label={label}
      valueText={shown}
      className={isRow ? 'grid grid-cols-[6.5rem_1fr_3rem] items-center gap-x-2' : undefined}
      value={value}
      {...slider}
      onValueChange={(value) => {
        if (typeof value === 'number') onChange(value)
      }}
      onValueCommitted={(_, { reason }) => {
        if (reason !== 'keyboard') onRelease?.() // a key that is held down tells it with each step
      }}
      onKeyUp={onRelease}
    >
      <div className={cn('text-sm', isRow ? 'contents' : 'flex justify-between gap-2')}>
        <span>{label}</span>
        <span className={cn('text-muted-foreground tabular-nums', isRow && 'order-1 text-end')}>
          {shown}
        </span>
      </div>
    </Slider>
  )
}
