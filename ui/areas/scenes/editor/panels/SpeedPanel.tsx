/*
 * A slider for the playing speed, with the ends of its range written beside it and the present
 * speed after it. The range constant feeds both the slider and the labels, so they agree.
 */
import { useTranslation } from 'react-i18next'
import { SPEED_RANGE } from '../../../../../common/scenes/edits'
import { Slider } from '../../../../kit/controls/Slider'
import { useToolTexts } from '../toolTexts'
import type { PanelProps } from './panelProps'

export function SpeedPanel({ edits, disabled, onEdit }: PanelProps) {
  const { t } = useTranslation()
  const { times } = useToolTexts()
  // The slider's callback may also hand over something other than a single number, so the type is
  // checked before the edit is made.
  return (
    <div className="flex items-center gap-3 text-muted-foreground text-xs tabular-nums">
      {times(SPEED_RANGE.min)}
      <div className="w-56">
        <Slider
          {...SPEED_RANGE}
          aria-label={t('editWorkflow.tool.speed')}
          valueText={times(edits.speed)}
          disabled={disabled}
          value={edits.speed}
          onValueChange={(value) => typeof value === 'number' && onEdit({ speed: value })}
        />
      </div>
      {times(SPEED_RANGE.max)}
      <span className="w-11 text-foreground text-sm">{times(edits.speed)}</span>
    </div>
  )
}
