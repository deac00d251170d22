import { Slider as Headless } from '@base-ui/react/slider'
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { Slider } from './Slider'

interface SliderFieldProps
  extends Pick<ComponentProps<typeof Slider>, 'id' | 'min' | 'max' | 'step' | 'format'> {
  label: string
  value: number
  onChange(value: number): void
}

/** A slider below its label and its value. */
export const SliderField = ({ label, onChange, ...slider }: SliderFieldProps) => (
  <Slider
    aria-label={label}
    locale={useTranslation().i18n.language}
    {...slider}
    onValueChange={(value) => {
      if (typeof value === 'number') onChange(value)
    }}
  >
    <div className="flex justify-between gap-2 text-sm">
      <span>{label}</span>
      <Headless.Value render={<span />} className="text-muted-foreground tabular-nums" />
    </div>
  </Slider>
)
