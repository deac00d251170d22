/*
 * Answers a search for products, one page at a time: `q` is looked for in the names of product and
 * shop, and `total` counts the matches of all pages.
 */
import { Hono } from 'hono'
import type { AffiliateAnswer, AffiliateProduct } from '../common/affiliate'

const PAGE_SIZE = 24

/**
 * Normalizing lets accented letters match however they are composed.
 */
const comparable = (text: string | null) => (text ?? '').normalize().toLowerCase()

/** The products that shops offer commission for. No shop has any here. */
export const affiliate = (state: { affiliateProducts: AffiliateProduct[] }) =>
  new Hono().get('/', (c) => {
    const { page, q = '' } = c.req.query()
    const wanted = comparable(q)
    const products = state.affiliateProducts.filter(({ productName, shopName }) =>
      [productName, shopName].some((name) => comparable(name).includes(wanted)),
    )
    // Page 2 ends at 48 and gives items 24 to 47. A missing, negative or unreadable page counts as
    // 1.
    const end = Math.max(1, Number(page) || 1) * PAGE_SIZE
    return c.json<AffiliateAnswer>({
      items: products.slice(end - PAGE_SIZE, end),
      total: products.length,
      limit: PAGE_SIZE,
      standIn: true,
    })
  })
