/*
 * Two toggles that mirror the picture, each bound to its own flag in the edits, so they can be on
 * together.
 */
import { CaretsToAxisDashedHorizontal, CaretsToAxisDashedVertical } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Toggle } from '../../../../kit/controls/Toggle'
import type { PanelProps } from './panelProps'

/**
 * The icons show the axis of mirroring: turning the picture upside down mirrors it across a
 * horizontal line. Each patch holds one flag only and leaves the other to the edits.
 */
export function FlipPanel({ edits, disabled, onEdit }: PanelProps) {
  const { t } = useTranslation()
  return (
    <>
      <Toggle
        variant="outline"
        disabled={disabled}
        pressed={edits.flipV}
        onPressedChange={(flipV) => onEdit({ flipV })}
      >
        <CaretsToAxisDashedHorizontal />
        {t('editWorkflow.flipVertical')}
      </Toggle>
      <Toggle
        variant="outline"
        disabled={disabled}
        pressed={edits.flipH}
        onPressedChange={(flipH) => onEdit({ flipH })}
      >
        <CaretsToAxisDashedVertical />
        {t('editWorkflow.flipHorizontal')}
      </Toggle>
    </>
  )
}
