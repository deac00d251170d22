import { RotateCcw } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { EditToolId } from '../../../../../common/scenes/edits'
import { Button } from '../../../../kit/controls/Button'

interface ResetToolButtonProps {
  tool: EditToolId
  disabled: boolean
  onClick(): void
}

/** Takes back what was done with one tool; the button above takes back all. */
export function ResetToolButton({ tool, ...button }: ResetToolButtonProps) {
  const { t } = useTranslation()
  const label = t('editWorkflow.resetTool')
  return (
    <Button
      variant="ghost"
      size="sm"
      aria-label={`${label}: ${t(`editWorkflow.tool.${tool}`)}`}
      {...button}
    >
      <RotateCcw />
      {label}
    </Button>
  )
}
