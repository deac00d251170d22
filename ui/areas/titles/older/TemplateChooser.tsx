import { useTranslation } from 'react-i18next'
import { TEMPLATE_IDS } from '../../../../common/titles'
import { Button } from '../../../kit/controls/Button'
import { TEMPLATE_NAMES } from '../picker/templateNames'
import { useTitleWorkflow } from '../workflow/titleWorkflow'

/** Each template comes back as the user left it. */
export function TemplateChooser() {
  const { t } = useTranslation()
  const { state, actions } = useTitleWorkflow()
  const label = t('autoThumbnail.sectionTemplate')
  return (
    <fieldset className="grid gap-2" disabled={state.rendering}>
      <legend className="contents font-medium text-sm">{label}</legend>
      <div className="flex flex-wrap gap-2">
        {TEMPLATE_IDS.map((id) => (
          <Button
            key={id}
            size="sm"
            variant={id === state.templateId ? 'default' : 'outline'}
            aria-pressed={id === state.templateId}
            onClick={() => actions.handleTemplate(id)}
          >
            {t(TEMPLATE_NAMES[id])}
          </Button>
        ))}
      </div>
    </fieldset>
  )
}
