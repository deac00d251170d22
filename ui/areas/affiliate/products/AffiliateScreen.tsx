/*
 * Shows the affiliate products page by page with a search above them. The text being typed is kept
 * apart from the query and page that are shown, and only sending the form or turning the page
 * changes the latter. These two make up the query's key, so a change to either fetches the
 * products, which then flow into the grid and the pagination.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { Search } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { HeaderContent } from '../../../kit/content/HeaderContent'
import { TablePagination } from '../../../kit/content/TablePagination'
import { Input } from '../../../kit/controls/Input'
import { AffiliateProductGrid } from './AffiliateProductGrid'
import { affiliateProductsQuery } from './affiliateProducts'

/** Where the service doesn't tell how many are on a page. */
const AFFILIATE_PAGE_SIZE = 24

/** Products of shops that pay whoever sells them. */
export function AffiliateScreen() {
  const { t } = useTranslation()
  return (
    <HeaderContent title={t('affiliateScreen.title')} description={t('affiliateScreen.subtitle')}>
      <AffiliateProductsBody />
    </HeaderContent>
  )
}

function AffiliateProductsBody() {
  const { t } = useTranslation()
  const [input, setInput] = useState('')
  // Query and page sit in one state so that they change together. A new search can't ask for page
  // 5 of the old one.
  const [{ query, page }, setShown] = useState({ query: '', page: 1 })
  // The previous answer stays on screen while the next loads, so the grid and the total don't
  // vanish at each turn of the page.
  const products = useQuery({
    ...affiliateProductsQuery(page, query),
    placeholderData: keepPreviousData,
  })
  // Null while the old products still stand in. The scroll to the top thus waits until the new
  // page is there, rather than moving the old one under the reader.
  const shown = products.isPlaceholderData ? null : `${page} ${query}`
  useEffect(() => {
    if (shown !== null) document.querySelector('[data-slot=screen]')?.scrollTo(0, 0)
  }, [shown])
  // Before the first answer the total is 0, which makes 0 pages. With 1000 products at 24 a page,
  // 1000 / 24 is rounded up to 42 pages, the last one holding 16.
  const { total = 0, limit: pageSize = AFFILIATE_PAGE_SIZE, standIn } = products.data ?? {}
  return (
    <>
      <form
        className="relative max-w-md"
        onSubmit={(event) => {
          event.preventDefault()
          // Spaces around the text are cut off. A search of nothing but spaces becomes the empty
          // query, which shows all products again.
          setShown({ query: input.trim(), page: 1 })
        }}
      >
        <Search
          aria-hidden
          className="absolute inset-y-0 start-3 z-1 my-auto size-4 text-muted-foreground"
        />
        <Input
          type="search"
          className="[&_input]:ps-9"
          value={input}
          placeholder={t('affiliateScreen.searchPlaceholder')}
          aria-label={t('affiliateScreen.searchPlaceholder')}
          onChange={(event) => setInput(event.currentTarget.value)}
        />
      </form>
      <AffiliateProductGrid
        query={products}
        empty={t(query && !standIn ? 'affiliateScreen.noMatches' : 'affiliateScreen.empty', {
          context: standIn ? 'trial' : undefined,
        })}
      />
      <TablePagination
        currentPage={page}
        totalPages={Math.ceil(total / pageSize)}
        total={total}
        pageSize={pageSize}
        onPageChange={(page) => setShown({ query, page })}
      />
    </>
  )
}
