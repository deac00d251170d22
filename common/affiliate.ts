import { z } from 'zod'
import { flag, listOf, maybe, number, text, textOrNull } from './checks'

const numberOrNull = number.nullable().catch(null)

/** A product of a shop that pays whoever sells it. */
export const affiliateProduct = z.object({
  productId: text,
  productName: textOrNull,
  shopName: textOrNull,
  /** A square picture. */
  thumbnailUrl: textOrNull,
  minPriceVnd: numberOrNull,
  maxPriceVnd: numberOrNull,
  /** So many were sold. */
  productSales: numberOrNull,
  links: listOf(
    z.object({
      link: text,
      /** In hundredths of a percent. */
      commissionBps: number,
    }),
  ),
})
export type AffiliateProduct = z.infer<typeof affiliateProduct>

export const affiliateAnswer = z.object({
  items: z.array(affiliateProduct),
  /** Of all pages. */
  total: number,
  /** The most on a page. */
  limit: maybe(number),
  /** No shop will ever offer any here. */
  standIn: maybe(flag),
})
export type AffiliateAnswer = z.infer<typeof affiliateAnswer>
