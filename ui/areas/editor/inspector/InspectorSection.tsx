import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { Button } from '../../../kit/controls/Button'

interface InspectorSectionProps {
  title: string
  /** What is above says it already. */
  isTitleHidden?: boolean
  /** Says below the controls what they do. */
  hint?: string
  /** Brings back how a clip is at first. Null while it is so. */
  onReset?: (() => void) | null
  children: ReactNode
}

/** What belongs together of all that can be changed of a clip. */
export function InspectorSection(props: InspectorSectionProps) {
  const { title, isTitleHidden, hint, onReset, children } = props
  const reset = useTranslation().t('videoEditor.inspector.reset')
  return (
    <section aria-label={title} className="grid grid-cols-1 gap-3 border-t px-3 pt-3 pb-4">
      <header
        className={isTitleHidden ? 'sr-only' : 'flex min-h-6 items-center justify-between gap-2'}
      >
        <h3 className="font-medium text-sm">{title}</h3>
        {onReset !== undefined && (
          <Button
            variant="ghost"
            size="xs"
            aria-label={`${reset}: ${title}`}
            disabled={!onReset}
            onClick={onReset ?? undefined}
          >
            {reset}
          </Button>
        )}
      </header>
      {children}
      {hint && <p className="text-muted-foreground text-xs">{hint}</p>}
    </section>
  )
}
