/*
 * Draws one product as a list item: picture, name, shop, price and number sold, with a row for
 * each link that can be opened or copied. Parts without a value are left out, apart from the
 * square for the picture, which keeps its place so that cards line up.
 */
import { ExternalLink } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { AffiliateProduct } from '../../../../common/affiliate'
import { invokeShellOpenUrl } from '../../../client/ipcClient'
import { CutText } from '../../../kit/content/CutText'
import { Badge } from '../../../kit/controls/Badge'
import { CopyButton } from '../../../kit/controls/CopyButton'
import { IconAction } from '../../../kit/controls/IconAction'
import { formatPriceRange, inVietnamese } from './numbers'

/**
 * A null `productSales` hides the number sold, while 0 is still shown. The check against null
 * matters here, as a plain truth test would drop the zero or print it bare.
 */
export function AffiliateProductCard({ product }: { product: AffiliateProduct }) {
  const { t } = useTranslation()
  const { productId, productName, shopName, thumbnailUrl, productSales, links } = product
  // The id stands in for a missing name, so the heading and the link buttons have something to
  // say. The picture's `alt` stays empty in that case.
  const name = productName ?? productId
  return (
    <li className="flex flex-col overflow-hidden rounded-2xl border bg-card">
      <div className="aspect-square bg-muted">
        {thumbnailUrl && (
          <img
            src={thumbnailUrl}
            alt={productName ?? ''}
            loading="lazy"
            referrerPolicy="no-referrer"
            className="size-full object-cover"
          />
        )}
      </div>
      <div className="grid flex-1 content-start gap-1 p-3">
        <h2 title={name} className="wrap-anywhere line-clamp-2 font-medium text-sm">
          {name}
        </h2>
        {shopName && <CutText className="text-muted-foreground text-xs">{shopName}</CutText>}
        <div className="flex flex-wrap items-baseline justify-between gap-x-2 tabular-nums">
          <span className="font-semibold text-sm">{formatPriceRange(product)}</span>
          {productSales !== null && (
            <span className="text-muted-foreground text-xs">
              {t('affiliateScreen.sold', { count: inVietnamese(productSales) })}
            </span>
          )}
        </div>
      </div>
      {links.length > 0 && (
        <ul className="grid gap-1 border-t p-2">
          {links.map((link) => (
            <AffiliateLinkRow key={link.link} product={name} {...link} />
          ))}
        </ul>
      )}
    </li>
  )
}

interface AffiliateLinkRowProps {
  /** Its name. */
  product: string
  /**
   * Also the React key of the row, so a link may appear only once within a product.
   */
  link: string
  commissionBps: number
}

function AffiliateLinkRow({ product, link, commissionBps }: AffiliateLinkRowProps) {
  const { t } = useTranslation()
  // The commission comes in hundredths of a percent: 1250 / 100 is 12.5, written "12,5" in the
  // Vietnamese way whatever the language of the screen.
  const commission = t('affiliateScreen.commission', { percent: inVietnamese(commissionBps / 100) })
  // Rows of one product have the same two buttons. The product and the commission together tell
  // them apart, as long as the commissions differ.
  const name = `${product}, ${commission}`
  return (
    <li className="flex flex-wrap items-center gap-1">
      <Badge variant="info">{commission}</Badge>
      <span className="ms-auto flex items-center gap-1">
        <IconAction
          size="icon-sm"
          label={t('affiliateScreen.open')}
          name={name}
          onClick={() => invokeShellOpenUrl(link)}
        >
          <ExternalLink />
        </IconAction>
        <CopyButton
          variant="ghost"
          text={link}
          name={name}
          label={t('affiliateScreen.copy')}
          copiedLabel={t('affiliateScreen.copied')}
        />
      </span>
    </li>
  )
}
