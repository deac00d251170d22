import { Download } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { MODEL_CREDITS, type PublicModel } from '../../common/publicModels'
import { inBackground } from '../client/logging'
import { Button } from '../kit/controls/Button'
import { Progress } from '../kit/controls/Progress'
import { megabytesWith } from '../kit/format'
import { styled } from '../kit/styled'
import { LicenceLink } from './ModelCredit'
import { ModelTermsDialog } from './ModelTermsDialog'
import { cancelPublicModel, fetchPublicModel, usePublicModel } from './publicModels'

interface ModelOfferProps {
  model: PublicModel
  /** What the user gets; the button adds how large that is. */
  action: string
  /** Says more of it, in few words. */
  children: ReactNode
  /** What is said where it is here and doesn't work. */
  unusable: string
  /** Called once it is there, also when the user is on another screen by then. */
  onReady?(): void
}

const megabytes = megabytesWith(0)

/** In place of what takes a model: offers to download that. */
export function ModelOffer({ model, action, children, unusable, onReady }: ModelOfferProps) {
  const { t } = useTranslation()
  const state = usePublicModel(model)
  const [isReading, setReading] = useState(false)
  if (!state) return null
  const { status, bytes, share, problem } = state
  if (status !== 'missing' && share === null) return <Note>{unusable}</Note>

  const start = async () => {
    setReading(false)
    if (await fetchPublicModel(model)) onReady?.()
  }
  const { licence, mustBeRead } = MODEL_CREDITS[model]
  return (
    <div data-slot="model-offer" className="grid gap-2">
      {share === null ? (
        <Button
          variant="outline"
          className="h-auto min-h-8 w-full whitespace-normal py-1"
          onClick={() => (mustBeRead ? setReading(true) : inBackground(start()))}
        >
          <Download />
          {bytes > 0 ? `${action} (${megabytes(bytes)})` : action}
        </Button>
      ) : (
        <Coming share={share} onCancel={() => cancelPublicModel(model)} />
      )}
      {problem && share === null ? (
        <Note role="alert" className="text-destructive-foreground">
          {t(`publicModel.problem.${problem}`)}
        </Note>
      ) : (
        <Note>
          {children} <LicenceLink model={model}>{t('publicModel.free', { licence })}</LicenceLink>
        </Note>
      )}
      {mustBeRead && (
        <ModelTermsDialog
          model={model}
          open={isReading}
          onOpenChange={setReading}
          onAgree={() => inBackground(start())}
        />
      )}
    </div>
  )
}

/** As high as the button in its place. */
function Coming({ share, onCancel }: { share: number; onCancel(): void }) {
  const { t } = useTranslation()
  const label = t('publicModel.getting', { percent: Math.floor(share * 100) })
  return (
    <div className="flex min-h-8 items-center gap-3">
      <div className="grid grow gap-1">
        <span className="text-muted-foreground text-xs tabular-nums">{label}</span>
        <Progress value={share * 100} aria-label={label} />
      </div>
      <Button variant="ghost" size="sm" onClick={onCancel}>
        {t('common.cancel')}
      </Button>
    </div>
  )
}

const Note = styled('p', 'model-note', 'text-muted-foreground text-xs')
