/*
 * Shows a link with a button to copy it, or a notice in a dashed frame while the link is empty.
 */
import { useTranslation } from 'react-i18next'
import { CutText } from '../../../kit/content/CutText'
import { CopyButton } from '../../../kit/controls/CopyButton'

/** A link that users share; empty while there is none. */
export function CopyField({ link }: { link: string }) {
  // The copy button is rendered in both cases and gets the empty text too, so it has to cope with
  // that.
  const { t } = useTranslation()
  return (
    <div className="flex min-w-0 items-center gap-2">
      {link ? (
        <CutText className="min-w-0 flex-1 select-text rounded-lg border bg-muted px-3 py-1 font-mono text-sm">
          {link}
        </CutText>
      ) : (
        <span className="flex-1 rounded-lg border border-dashed px-3 py-1 text-muted-foreground text-sm">
          {t('referralsScreen.noLink')}
        </span>
      )}
      <CopyButton variant="outline" text={link} />
    </div>
  )
}
