import type { UseQueryResult } from '@tanstack/react-query'
import type { MyReferral } from '../../../../common/referrals'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { Skeleton } from '../../../kit/content/Skeleton'
import { CopyField } from '../parts/CopyField'
import { ReferralCodeEditor } from './ReferralCodeEditor'

/** The link that users share, and the code in it. */
export function ReferralLinkCard({ query }: { query: UseQueryResult<MyReferral> }) {
  if (query.isError) return <LoadFailure query={query}>{query.error.message}</LoadFailure>
  if (!query.data) return <Skeleton aria-busy className="h-8 max-w-3xl" />
  const { link, code } = query.data
  return (
    <div className="grid max-w-3xl gap-3">
      <CopyField link={link} />
      <ReferralCodeEditor code={code} />
    </div>
  )
}
