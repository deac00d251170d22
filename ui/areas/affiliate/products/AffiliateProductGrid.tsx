import type { UseQueryResult } from '@tanstack/react-query'
import { ShoppingBag } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { AffiliateAnswer } from '../../../../common/affiliate'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { AffiliateProductCard } from './AffiliateProductCard'

export function AffiliateProductGrid({ query }: { query: UseQueryResult<AffiliateAnswer> }) {
  const { t } = useTranslation()
  if (query.isError) return <LoadFailure query={query}>{query.error.message}</LoadFailure>
  const { items } = query.data ?? {}
  if (!items?.length) {
    return (
      <div
        role="status"
        className="flex flex-col items-center gap-3 rounded-2xl bg-muted/72 px-6 py-16 text-muted-foreground text-sm"
      >
        <ShoppingBag aria-hidden />
        {t(items ? 'affiliateScreen.empty' : 'affiliateScreen.loading')}
      </div>
    )
  }
  return (
    <ul className="grid grid-cols-[repeat(auto-fill,minmax(220px,1fr))] gap-4">
      {items.map((product) => (
        <AffiliateProductCard key={product.productId} product={product} />
      ))}
    </ul>
  )
}
