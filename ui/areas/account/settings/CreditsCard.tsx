/*
 * Lists the makers and the credit of each public model in a section that folds open. The rows
 * follow publicModel.options, so a model added there appears here too, and needs both an entry in
 * MODEL_CREDITS and a text under settings.creditsFor.
 */
import { ChevronDown } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { MODEL_CREDITS, publicModel } from '../../../../common/publicModels'
import { Collapsible, CollapsiblePanel, CollapsibleTrigger } from '../../../kit/content/Collapsible'
import { Section } from '../../../kit/content/Section'
import { Button } from '../../../kit/controls/Button'
import { ModelCredit } from '../../../media/ModelCredit'

/** Names those whose work users may download, to who wants to know. */
export function CreditsCard() {
  const { t } = useTranslation()
  // Collapsible encloses the whole section because its trigger sits in the header and its panel in
  // the body, and both must share one open state. The section has no gap, and the space above the
  // list is padding inside the panel, so that it goes away with the panel when closed.
  return (
    <Collapsible>
      <Section
        title={t('settings.credits')}
        description={t('settings.creditsDesc')}
        className="gap-0"
        action={
          <CollapsibleTrigger
            render={<Button variant="ghost" size="icon" className="group" />}
            aria-label={t('settings.credits')}
          >
            <ChevronDown className="transition-transform group-data-panel-open:rotate-180" />
          </CollapsibleTrigger>
        }
      >
        <CollapsiblePanel>
          <dl className="grid gap-3 pt-4 text-sm">
            {publicModel.options.map((model) => (
              <div key={model} className="grid gap-0.5">
                <dt>{t(`settings.creditsFor.${model}`)}</dt>
                <dd className="text-muted-foreground text-xs">
                  {MODEL_CREDITS[model].makers} · <ModelCredit model={model} />
                </dd>
              </div>
            ))}
          </dl>
        </CollapsiblePanel>
      </Section>
    </Collapsible>
  )
}
