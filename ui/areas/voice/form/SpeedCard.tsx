/*
 * Shows the reading speed both as preset chips and as a slider, which report through the same
 * `onChange`. The card holds no speed itself: the caller's value decides which chip is marked and
 * where the slider stands.
 */
import { Gauge } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { NodeCard } from '../../../kit/canvas/nodeParts'
import { cn } from '../../../kit/cn'
import { Slider } from '../../../kit/controls/Slider'
import { Chips } from './Chips'

/**
 * Spread onto the slider as its props; the step also sets how near a speed must be to count as a
 * preset.
 */
const SPEED = { min: 0.5, max: 2, step: 0.05 }
export const SPEED_PRESETS = [0.75, 1, 1.25, 1.5]

interface SpeedCardProps {
  speed: number
  disabled: boolean
  className?: string
  onChange(speed: number): void
  /** Stands below the speed. */
  children?: ReactNode
}

/** How fast the voice reads. */
export function SpeedCard({ speed, disabled, className, onChange, children }: SpeedCardProps) {
  const { t, i18n } = useTranslation()
  const label = t('voice.card.speed')
  // `digits` is the least number of decimals: in English, 1 reads '1×' on a chip and '1.00×'
  // beside the slider.
  const times = (value: number, digits = 0) =>
    `${value.toLocaleString(i18n.language, { minimumFractionDigits: digits })}×`
  // Half a step is 0.025, so 1.2500000000000002 still marks 1.25, while 1.3 is 0.05 away and marks
  // no chip.
  const preset = SPEED_PRESETS.find((value) => Math.abs(value - speed) <= SPEED.step / 2)
  return (
    <NodeCard className={cn('gap-4 p-4', className)}>
      <div className="flex flex-wrap items-center justify-between gap-2 font-medium text-sm">
        <span className="flex items-center gap-2">
          <Gauge aria-hidden className="size-4 text-muted-foreground" />
          {label}
        </span>
        <Chips
          aria-label={label}
          value={preset ?? null}
          options={SPEED_PRESETS.map((value) => ({ value, label: times(value) }))}
          disabled={disabled}
          onSelect={onChange}
        />
      </div>
      <div className="flex items-center gap-3 text-muted-foreground text-xs">
        {t('refactor.speed.slow')}
        <Slider
          {...SPEED}
          aria-label={label}
          valueText={times(speed, 2)}
          className="grow"
          value={speed}
          disabled={disabled}
          onValueChange={(value) => typeof value === 'number' && onChange(value)}
        />
        {t('refactor.speed.fast')}
        <span className="font-medium text-foreground text-sm tabular-nums">{times(speed, 2)}</span>
      </div>
      {children}
    </NodeCard>
  )
}
