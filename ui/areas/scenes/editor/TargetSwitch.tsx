import { useTranslation } from 'react-i18next'
import { PresetToggleGroup } from '../../../kit/controls/PresetToggleGroup'

interface TargetSwitchProps {
  /** The one that can be edited on its own. */
  part: number
  editing: number | null
  /** Null for the whole video. */
  onEdit(part: number | null): void
}

/** Says whether a tool changes the whole video or one part, and lets the user choose. */
export function TargetSwitch({ part, editing, onEdit }: TargetSwitchProps) {
  const { t } = useTranslation()
  return (
    <PresetToggleGroup
      aria-label={t('editWorkflow.editingLabel')}
      className="shrink-0 border-e pe-3"
      value={editing === null ? 'video' : 'part'}
      presets={[
        { value: 'video', label: t('editWorkflow.editingDefault') },
        { value: 'part', label: t('editWorkflow.editingSegment', { index: part + 1 }) },
      ]}
      onSelect={(target) => onEdit(target === 'part' ? part : null)}
    />
  )
}
