import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { Slider } from './Slider'

export interface SliderFieldProps
  extends Pick<ComponentProps<typeof Slider>, 'id' | 'min' | 'max' | 'step' | 'format'> {
  label: string
  value: number
  /** Stands directly behind the value, such as "×". */
  unit?: string
  onChange(value: number): void
  /** The user has let go of the slider, or of the key that moved it. */
  onRelease?(): void
}

/** A slider below its label and its value. */
export const SliderField = (props: SliderFieldProps) => {
  const { label, value, format, unit, onChange, onRelease, ...slider } = props
  const { language } = useTranslation().i18n
  return (
    <Slider
      aria-label={label}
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
      <div className="flex justify-between gap-2 text-sm">
        <span>{label}</span>
        <span className="text-muted-foreground tabular-nums">
          {value.toLocaleString(language, format)}
          {unit}
        </span>
      </div>
    </Slider>
  )
}
