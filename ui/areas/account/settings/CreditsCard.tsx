import { useTranslation } from 'react-i18next'
import { MODEL_CREDITS, publicModel } from '../../../../common/publicModels'
import { ModelCredit } from '../../../media/ModelCredit'
import { SettingsCard } from './SettingsCard'

/** Names those whose work users may download. */
export function CreditsCard() {
  const { t } = useTranslation()
  return (
    <SettingsCard title={t('settings.credits')} description={t('settings.creditsDesc')}>
      <dl className="grid gap-3 text-sm">
        {publicModel.options.map((model) => (
          <div key={model} className="grid gap-0.5">
            <dt>{t(`settings.creditsFor.${model}`)}</dt>
            <dd className="text-muted-foreground text-xs">
              {MODEL_CREDITS[model].makers} · <ModelCredit model={model} />
            </dd>
          </div>
        ))}
      </dl>
    </SettingsCard>
  )
}
