import { Check, X } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { IconAction } from '../../../kit/controls/IconAction'
import { NumberStepper } from '../../../kit/controls/NumberStepper'

interface DownlineRateEditorProps {
  /** The member's own. */
  percent: number
  max: number
  saving: boolean
  onSave(percent: number): void
  onCancel(): void
}

export function DownlineRateEditor(props: DownlineRateEditorProps) {
  const { t } = useTranslation()
  const [percent, setPercent] = useState(props.percent)
  return (
    <div className="flex items-center gap-1">
      <NumberStepper
        className="w-28"
        value={percent}
        min={0}
        max={props.max}
        aria-label={t('collaborator.downline.editRate')}
        onChange={setPercent}
      />
      <IconAction
        size="icon-sm"
        label={t('common.save')}
        disabled={props.saving}
        onClick={() => props.onSave(percent)}
      >
        <Check />
      </IconAction>
      <IconAction
        size="icon-sm"
        label={t('common.cancel')}
        disabled={props.saving}
        onClick={props.onCancel}
      >
        <X />
      </IconAction>
    </div>
  )
}
