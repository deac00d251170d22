import type { AffiliateProduct } from '../../../../common/affiliate'

/** Prices in đồng are read this way in either language, and so is what stands beside them. */
export const inVietnamese = new Intl.NumberFormat('vi-VN').format

export function formatPriceRange({
  minPriceVnd: min,
  maxPriceVnd: max,
}: Pick<AffiliateProduct, 'minPriceVnd' | 'maxPriceVnd'>): string {
  if (min === null) return ''
  const prices = max === null || max === min ? [min] : [min, max]
  return prices.map((price) => `${inVietnamese(price)}₫`).join(' - ')
}
