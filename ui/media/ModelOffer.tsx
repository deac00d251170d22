import { Download } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { MODEL_CREDITS, type PublicModel } from '../../common/publicModels'
import { inBackground } from '../client/logging'
import { Button } from '../kit/controls/Button'
import { Progress } from '../kit/controls/Progress'
import { megabytesWith } from '../kit/format'
import { ModelCredit } from './ModelCredit'
import { ModelTermsDialog } from './ModelTermsDialog'
import { cancelPublicModel, fetchPublicModel, usePublicModel } from './publicModels'

interface ModelOfferProps {
  model: PublicModel
  /** What it is for. */
  children: ReactNode
  /** What is said where it is here and doesn't work. */
  unusable: string
  /** Called once it is there, also when the user is on another screen by then. */
  onReady?(): void
}

const megabytes = megabytesWith(0)

/** In place of what takes a model: offers to download that. */
export function ModelOffer({ model, children, unusable, onReady }: ModelOfferProps) {
  const { t } = useTranslation()
  const state = usePublicModel(model)
  const [isReading, setReading] = useState(false)
  if (!state) return null
  const { status, bytes, share, problem } = state
  if (status !== 'missing' && share === null) return <Frame>{unusable}</Frame>

  const start = async () => {
    setReading(false)
    if (await fetchPublicModel(model)) onReady?.()
  }
  const { mustBeRead } = MODEL_CREDITS[model]
  return (
    <Frame>
      <p>{children}</p>
      {share === null ? (
        <Button
          variant="outline"
          className="justify-self-start"
          onClick={() => (mustBeRead ? setReading(true) : inBackground(start()))}
        >
          <Download />
          {bytes > 0 ? t('publicModel.get', { size: megabytes(bytes) }) : t('publicModel.use')}
        </Button>
      ) : (
        <div className="flex items-center gap-3">
          <div className="grid grow gap-1">
            <span className="text-muted-foreground text-xs tabular-nums">
              {t('publicModel.getting', { percent: Math.floor(share * 100) })}
            </span>
            <Progress value={share * 100} aria-label={t('publicModel.getting', { percent: '' })} />
          </div>
          <Button variant="ghost" size="sm" onClick={() => cancelPublicModel(model)}>
            {t('common.cancel')}
          </Button>
        </div>
      )}
      {problem && share === null && (
        <p role="alert" className="text-destructive-foreground">
          {t(`publicModel.problem.${problem}`)}
        </p>
      )}
      <p className="text-muted-foreground text-xs">
        {t('publicModel.once')} <ModelCredit model={model} />
      </p>
      {mustBeRead && (
        <ModelTermsDialog
          model={model}
          open={isReading}
          onOpenChange={setReading}
          onAgree={() => inBackground(start())}
        />
      )}
    </Frame>
  )
}

const Frame = ({ children }: { children: ReactNode }) => (
  <div data-slot="model-offer" className="grid gap-2.5 rounded-lg border bg-muted/40 p-3 text-sm">
    {children}
  </div>
)
