/*
 * Turns the state of a product query into what is seen: a failure, a note for loading or for no
 * products, or the grid of cards. The order of the checks matters, since a failed query may have
 * no data and would otherwise look as if it were still loading.
 */
import type { UseQueryResult } from '@tanstack/react-query'
import { ShoppingBag } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { AffiliateAnswer } from '../../../../common/affiliate'
import { LoadFailure } from '../../../kit/content/LoadFailure'
import { AffiliateProductCard } from './AffiliateProductCard'

interface AffiliateProductGridProps {
  query: UseQueryResult<AffiliateAnswer>
  /** What is said where there are none. */
  empty: string
}

export function AffiliateProductGrid({ query, empty }: AffiliateProductGridProps) {
  const { t } = useTranslation()
  if (query.isError) return <LoadFailure query={query}>{query.error.message}</LoadFailure>
  // Without data `items` is undefined, which means loading. An empty array is an answer with no
  // products and shows `empty`.
  const { items } = query.data ?? {}
  if (!items?.length) {
    return (
      <div
        role="status"
        className="flex flex-col items-center gap-3 rounded-2xl bg-muted/72 px-6 py-16 text-muted-foreground text-sm"
      >
        <ShoppingBag aria-hidden />
        {items ? empty : t('affiliateScreen.loading')}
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
