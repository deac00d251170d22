import { useTranslation } from 'react-i18next'
import { NextStepButton } from './NextStepButton'
import type { NextStepTarget } from './useNextStep'

interface NextStepRowProps extends NextStepTarget {
  paths: string[]
  /** The user most likely goes on with it. */
  isDue?: boolean
}

/** A tool, and the button that hands it these files. */
export function NextStepRow({ paths, isDue, ...target }: NextStepRowProps) {
  const { t } = useTranslation()
  const { icon: Icon, nameKey, descriptionKey, pools } = target
  const action = t(pools ? 'nextStep.useIn' : 'nextStep.use')
  return (
    <div className="flex items-center gap-3 rounded-lg border p-3">
      <Icon aria-hidden className="size-5 shrink-0 text-muted-foreground" />
      <div className="grid min-w-0 grow">
        <span className="font-medium text-sm">{t(nameKey)}</span>
        <span className="text-muted-foreground text-xs">{t(descriptionKey)}</span>
      </div>
      <NextStepButton
        target={target}
        paths={paths}
        size="sm"
        variant={isDue ? 'default' : 'outline'}
        aria-label={`${action}: ${t(nameKey)}`} // tells the buttons of the tools apart for a screen reader
      >
        {action}
      </NextStepButton>
    </div>
  )
}
