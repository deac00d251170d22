import { useTranslation } from 'react-i18next'
import { MODEL_CREDITS, type PublicModel } from '../../common/publicModels'
import { invokeShellOpenUrl } from '../client/ipcClient'
import { inBackground } from '../client/logging'

/** Names a model and its licence, which a press shows. */
export function ModelCredit({ model }: { model: PublicModel }) {
  const { t } = useTranslation()
  const { name, licence, url } = MODEL_CREDITS[model]
  return (
    <button
      type="button"
      className="justify-self-start text-start underline underline-offset-2 hover:text-foreground"
      onClick={() => inBackground(invokeShellOpenUrl(url))}
    >
      {t('publicModel.licence', { name, licence })}
    </button>
  )
}
