/*
 * Shows the user's referral link with a button to copy it and the editor for its code below. The
 * query is run by the caller and handed in, and the card follows its state from skeleton to
 * content or failure.
 */
import type { UseQueryResult } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import type { MyReferral } from '../../../../common/referrals'
import { CutText } from '../../../kit/content/CutText'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { Skeleton } from '../../../kit/content/Skeleton'
import { CopyButton } from '../../../kit/controls/CopyButton'
import { ReferralCodeEditor } from './ReferralCodeEditor'

interface ReferralLinkCardProps {
  query: UseQueryResult<MyReferral>
  /** To share the link is what the user does next. */
  isMain: boolean
}

/** The link that users share, and the code in it. */
export function ReferralLinkCard({ query, isMain }: ReferralLinkCardProps) {
  const { t } = useTranslation()
  // Checked before the data, because a query whose refetch failed can still hold earlier data. The
  // failure takes precedence then.
  if (query.isError) return <LoadFailure query={query}>{query.error.message}</LoadFailure>
  if (!query.data) return <Skeleton aria-busy className="h-8.5" />
  // The link can be empty. A notice then takes its place, in a trial wording if standIn is set,
  // the hint below is left out, and the copy button stays outlined even if isMain is true.
  const { link, code, standIn } = query.data
  return (
    <div className="grid grid-cols-1 gap-2">
      <div className="flex gap-2">
        {link ? (
          <CutText className="min-w-0 flex-1 select-text rounded-lg border bg-muted px-3 py-1.5 font-medium text-sm">
            {link}
          </CutText>
        ) : (
          <span className="flex-1 rounded-lg border border-dashed px-3 py-1.5 text-muted-foreground text-sm">
            {t('referralsScreen.noLink', { context: standIn ? 'trial' : undefined })}
          </span>
        )}
        <CopyButton
          variant={isMain && link ? 'default' : 'outline'}
          className="h-auto sm:h-auto"
          text={link}
        />
      </div>
      <ReferralCodeEditor code={code} />
      {link && (
        <p className="text-muted-foreground text-xs">{t('collaborator.info.referralLinkHint')}</p>
      )}
    </div>
  )
}
