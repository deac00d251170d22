/*
 * Fetches pages of affiliate products and describes them as a query for the cache. The screen uses
 * `affiliateProductsQuery`, which calls `getAffiliateProducts` when there is no fresh answer.
 */
import { queryOptions } from '@tanstack/react-query'
import { type AffiliateAnswer, affiliateAnswer } from '../../../../common/affiliate'
import { logInfo } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { fetchServiceJson, LONGEST_WAIT_MS } from '../../../online/serviceRequest'

/** One page of the products that match; of all, where nothing is searched for. */
export function getAffiliateProducts(page: number, q: string): Promise<AffiliateAnswer> {
  logInfo('[affiliate] getAffiliateProducts')
  // An empty `q` spreads to nothing, so the parameter is left out: page 2 without a search sends
  // just `page=2`.
  const search = new URLSearchParams({ page: String(page), ...(q && { q }) })
  return fetchServiceJson(`/server/public/affiliate?${search}`, affiliateAnswer, {
    signal: AbortSignal.timeout(LONGEST_WAIT_MS),
    logLabel: '[affiliate] GET products',
    failureText: i18n.t('affiliateScreen.loadFailed'),
  })
}

/**
 * Page and search text are both in the key, so going back to a page within a minute shows it
 * without a new request.
 */
export const affiliateProductsQuery = (page: number, q: string) =>
  queryOptions({
    queryKey: ['affiliate', 'products', page, q],
    queryFn: () => getAffiliateProducts(page, q),
    staleTime: 60_000,
  })
