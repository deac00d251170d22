/*
 * Turns a model's entry in MODEL_CREDITS into a pressable credit. ModelCredit fills the translated
 * sentence with the name and licence, and LicenceLink opens the entry's url through the shell over
 * IPC. LicenceLink takes its wording as children, so ModelOffer can put another sentence on the
 * same link.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { MODEL_CREDITS, type PublicModel } from '../../common/publicModels'
import { invokeShellOpenUrl } from '../client/ipcClient'
import { inBackground } from '../client/logging'

/** Names a model and its licence, which a press shows. */
export function ModelCredit({ model }: { model: PublicModel }) {
  const { t } = useTranslation()
  const { name, licence } = MODEL_CREDITS[model]
  return <LicenceLink model={model}>{t('publicModel.licence', { name, licence })}</LicenceLink>
}

export const LicenceLink = ({ model, children }: { model: PublicModel; children: ReactNode }) => (
  <button
    type="button"
    className="focus-ring justify-self-start rounded-sm text-start underline underline-offset-2 hover:text-foreground"
    onClick={() => inBackground(invokeShellOpenUrl(MODEL_CREDITS[model].url))}
  >
    {children}
  </button>
)
