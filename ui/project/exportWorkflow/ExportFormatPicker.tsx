/*
 * Offers the entries of `EXPORT_FORMATS` as toggles and reports the chosen one as a patch of the
 * scene settings; it keeps no state, so the marked toggle follows `settings.format`.
 */
import { useTranslation } from 'react-i18next'
import { EXPORT_FORMATS, type SceneSettings } from '../../../common/scenes/edits'
import { PresetToggleGroup } from '../../kit/controls/PresetToggleGroup'
import { SettingField } from '../../kit/controls/SettingField'

interface ExportFormatPickerProps {
  settings: SceneSettings
  disabled: boolean
  /**
   * Gets a patch with nothing but `format` in it, so the caller has to merge it into the other
   * settings.
   */
  onChange(patch: Partial<SceneSettings>): void
}

/** In which format the files are written. */
export function ExportFormatPicker({ settings, disabled, onChange }: ExportFormatPickerProps) {
  const { t } = useTranslation()
  // Only `auto` and `mp4` need translated words: `mp4` becomes "MP4" with the recommendation in
  // brackets, any other format just its upper-case name.
  const labelOf = (format: SceneSettings['format']) => {
    if (format === 'auto') return t('editWorkflow.formatAuto')
    const name = format.toUpperCase()
    return format === 'mp4' ? `${name} (${t('editWorkflow.formatRecommended')})` : name
  }
  return (
    <SettingField label={t('editWorkflow.formatLabel')}>
      <PresetToggleGroup
        className="flex-wrap"
        disabled={disabled}
        value={settings.format}
        presets={EXPORT_FORMATS.map((format) => ({ value: format, label: labelOf(format) }))}
        onSelect={(format) => onChange({ format })}
      />
    </SettingField>
  )
}
