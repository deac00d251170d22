/*
 * Offers a few example requests as buttons and hands the words of the pressed one to onChoose,
 * without sending anything itself.
 */
import { useTranslation } from 'react-i18next'
import { Button } from '../../../../kit/controls/Button'

/**
 * Each name is also a translation key under videoEditor.aiSimple, so a new one needs its text
 * there.
 */
const EXAMPLES = ['addPrice', 'addTitle', 'warmer', 'mute', 'closeGaps'] as const

/** What the assistant can do without a language model. A press takes one over. */
export function SimpleRequests({ onChoose }: { onChoose(request: string): void }) {
  const { t } = useTranslation()
  return (
    <div className="grid gap-2 text-muted-foreground text-xs">
      <p>{t('videoEditor.aiSimple.intro')}</p>
      <div data-slot="examples" className="flex flex-wrap gap-1.5">
        {EXAMPLES.map((example) => {
          // One text is both label and request, so the user gets exactly the words they pressed,
          // in their own language.
          const request = t(`videoEditor.aiSimple.${example}`)
          return (
            <Button
              key={example}
              variant="outline"
              size="xs"
              className="h-auto whitespace-normal py-0.5 text-start sm:h-auto"
              onClick={() => onChoose(request)}
            >
              {request}
            </Button>
          )
        })}
      </div>
      <p>{t('videoEditor.aiSimple.more')}</p>
    </div>
  )
}
