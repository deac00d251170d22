/*
 * Turns the picture by quarter turns from where it is now, leaving the new angle and any crop that
 * must follow to turnPatch.
 */
import { RotateCcw, RotateCw } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../../kit/controls/Button'
import type { PanelProps } from './panelProps'
import { turnPatch } from './turnPatch'

export function RotatePanel({ edits, source, disabled, onEdit }: PanelProps) {
  const { t } = useTranslation()
  // Left is 270 and not -90, as % keeps the sign in JavaScript and would give -90 from 0. From
  // 270, a right turn gives 360 % 360 = 0.
  const turn = (degrees: number) => onEdit(turnPatch(edits, source, edits.rotate + degrees))
  return (
    <>
      <Button variant="outline" disabled={disabled} onClick={() => turn(270)}>
        <RotateCcw />
        {t('editWorkflow.rotateLeft')}
      </Button>
      <Button variant="outline" disabled={disabled} onClick={() => turn(90)}>
        <RotateCw />
        {t('editWorkflow.rotateRight')}
      </Button>
      {edits.rotate !== 0 && <span className="text-sm tabular-nums">{edits.rotate}°</span>}
    </>
  )
}
