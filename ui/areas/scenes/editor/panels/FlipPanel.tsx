import { FlipHorizontal2, FlipVertical2 } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Toggle } from '../../../../kit/controls/Toggle'
import type { PanelProps } from './panelProps'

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
        <FlipVertical2 />
        {t('editWorkflow.flipVertical')}
      </Toggle>
      <Toggle
        variant="outline"
        disabled={disabled}
        pressed={edits.flipH}
        onPressedChange={(flipH) => onEdit({ flipH })}
      >
        <FlipHorizontal2 />
        {t('editWorkflow.flipHorizontal')}
      </Toggle>
    </>
  )
}
