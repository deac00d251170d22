/*
 * Shows the affiliate screen in the gallery with made-up products. Before a scene is drawn,
 * `prepare` hands its products to the fake service or sets an answer that takes their place, and
 * the real screen then sends its usual request. The test of the screen uses this page too, so
 * names and numbers here are relied on there.
 */
import type { AffiliateProduct } from '../../../../common/affiliate'
import { answerNext, onlineState } from '../../../gallery/fakeHost'
import { Scenes } from '../../../gallery/Sample'
import { SampleScreen } from '../../../gallery/SampleScreen'
import { LONG_NAME } from '../../../gallery/sampleData'
import { AffiliateScreen } from '../products/AffiliateScreen'

/**
 * Everything follows from the index, so a product is the same wherever it is made. Index 1 gives
 * "Áo thun 2" from 151,000 with no highest price and 1,234 sold; index 98 gives the "Áo thun 99"
 * that the test searches for.
 */
const product = (index: number, more: Partial<AffiliateProduct> = {}): AffiliateProduct => ({
  productId: `17293${index}`,
  productName: index % 3 === 0 ? `Váy hoa nhí ${index + 1}` : `Áo thun ${index + 1}`,
  shopName: 'Ánh Dương',
  thumbnailUrl: '/icon.png',
  minPriceVnd: 150_000 + index * 1000,
  maxPriceVnd: index % 2 === 0 ? 290_000 : null,
  productSales: index * 1234,
  links: [{ link: `https://shop.example.com/${index}`, commissionBps: 1250 }],
  ...more,
})

const many = (length: number) => Array.from({ length }, (_, index) => product(index))

interface Scene {
  products?: AffiliateProduct[]
  answer?: () => Response | Promise<Response>
}

/**
 * The third product has null in each field that may lack a value on the card. A promise that never
 * settles holds the screen in its loading state.
 */
const SCENES: Record<string, Scene> = {
  'One page': {
    products: [
      product(0),
      product(1, {
        productName: LONG_NAME.repeat(2),
        shopName: LONG_NAME,
        links: [250, 1000].map((commissionBps) => ({
          link: `https://shop.example.com/${commissionBps}`,
          commissionBps,
        })),
      }),
      product(2, {
        productName: null,
        shopName: null,
        thumbnailUrl: null,
        productSales: null,
        minPriceVnd: null,
      }),
    ],
  },
  'No products': {},
  Loading: { answer: () => new Promise(() => {}) },
  'Not loaded': { answer: () => new Response(null, { status: 503 }) },
  'A thousand products': { products: many(1000) },
}

/**
 * The default empty list also clears what an earlier scene left in the shared `onlineState`.
 */
function prepare({ products = [], answer }: Scene) {
  onlineState.affiliateProducts = products
  if (answer) answerNext('/server/public/affiliate', answer)
}

export const AffiliatePage = () => (
  <Scenes scenes={SCENES} prepare={prepare}>
    {() => <SampleScreen path="/affiliate" screen={AffiliateScreen} />}
  </Scenes>
)
