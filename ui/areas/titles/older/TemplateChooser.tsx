/*
 * Offers the templates as a group of toggles, in the order of TEMPLATE_IDS, and hands the chosen
 * one to the workflow. It is disabled while videos are rendered.
 */
import { useTranslation } from 'react-i18next'
import { TEMPLATE_IDS } from '../../../../common/titles'
import { PresetToggleGroup } from '../../../kit/controls/PresetToggleGroup'
import { TEMPLATE_NAMES } from '../picker/templateNames'
import { useTitleWorkflow } from '../workflow/titleWorkflow'

/** Each template comes back as the user left it. */
export function TemplateChooser() {
  const { t } = useTranslation()
  const { state, actions } = useTitleWorkflow()
  // Used twice, because the visible span isn't tied to the group, which would otherwise have no
  // name for screen readers.
  const label = t('autoThumbnail.sectionTemplate')
  return (
    <div className="grid gap-2">
      <span className="font-medium text-sm">{label}</span>
      <PresetToggleGroup
        aria-label={label}
        className="flex-wrap"
        disabled={state.rendering}
        value={state.templateId}
        presets={TEMPLATE_IDS.map((id) => ({ value: id, label: t(TEMPLATE_NAMES[id]) }))}
        onSelect={actions.handleTemplate}
      />
    </div>
  )
}
