/*
 * Sets how often a clip plays, by preset or by a stepper for other counts. Both show and write the
 * same `loop` value from the edits, so a change in one shows in the other.
 */
import { useTranslation } from 'react-i18next'
import { LOOP_PRESETS } from '../../../../../common/scenes/edits'
import { NumberStepper } from '../../../../kit/controls/NumberStepper'
import { PresetToggleGroup } from '../../../../kit/controls/PresetToggleGroup'
import { useToolTexts } from '../toolTexts'
import type { PanelProps } from './panelProps'

/**
 * Limits the stepper only; the presets come from their own list.
 */
const MOST_PLAYS = 20

/** How many times each clip plays. */
export function LoopPanel({ edits: { loop }, disabled, onEdit }: PanelProps) {
  const { t } = useTranslation()
  const { times } = useToolTexts()
  // The stepper's value is rounded before it is stored, so that a typed 2.6 can't become a part of
  // a play: it is stored as 3.
  return (
    <>
      <PresetToggleGroup
        aria-label={t('editWorkflow.tool.loop')}
        disabled={disabled}
        value={loop}
        presets={LOOP_PRESETS.map((value) => ({ value, label: times(value) }))}
        onSelect={(value) => onEdit({ loop: value })}
      />
      <div className="flex items-center gap-2 text-sm">
        {t('editWorkflow.loopCustom')}
        <NumberStepper
          aria-label={t('editWorkflow.loopCustom')}
          className="w-32"
          value={loop}
          min={1}
          max={MOST_PLAYS}
          disabled={disabled}
          onChange={(value) => onEdit({ loop: Math.round(value) })}
        />
      </div>
    </>
  )
}
