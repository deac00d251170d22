/*
 * Builds five finished designs from lists of layers and finds out which of them a title was made
 * from. `text`, `box` and `image` each hand a place in pixels to `presetLayer`, which lays it over
 * a new text layer as fractions of the canvas; `preset` wraps the layers in a config. Looks are
 * spread from the general to the special, so whatever comes later wins. `presetOf` goes the other
 * way and reads the design from the ids of the layers.
 */
import { DESIGN_CANVAS } from '../../../../common/editor'
import {
  type FreeformConfig,
  type FreeformLayer,
  mergeFreeformConfig,
} from '../../../../common/titles/freeformConfig'
import { tornBox } from '../templates/torn/tornPaper'
import avatar from './commentAvatar.svg?raw'
import heart from './commentHeart.svg?raw'
import { createTextLayer } from './newLayers'

// Apps lay buttons over the right edge of a video, from its middle down, and a caption over its foot: no
// text stands there. The first frame is what others see of a video before it plays, so there the title
// stands whole, with all that it lies on; the rest may move in.

/** A finished design to start from. */
export interface TitlePreset {
  /**
   * With a hyphen after it, this has to begin the id of each layer. `presetOf` takes the first
   * match, so with designs `news` and `news-dark`, a layer `news-dark-bar` would count as one of
   * `news` if that stood first.
   */
  id: string
  nameKey: `autoThumbnail.templates.${Name}`
  config: FreeformConfig
}

type Name = 'tiktokTorn' | 'tiktokGradient' | 'tiktokIntro' | 'tiktokNews' | 'tiktokComment'

/**
 * The id of each layer begins with that of the design. So `presetOf` can tell of any title, also of one that was saved,
 * what it was made from.
 */
const preset = (id: string, name: Name, holdSec: number, layers: FreeformLayer[]): TitlePreset => ({
  id,
  nameKey: `autoThumbnail.templates.${name}`,
  config: { startSec: 0, holdSec, layers, texts: '' },
})

type Look = Partial<FreeformLayer>

/** In pixels of the design. */
type Place = [left: number, top: number, width: number, height: number]

/**
 * Places count from the top left corner, while `x` and `y` of a layer are its middle. On a canvas
 * of 1080 by 1920, [30, 1100, 860, 400] gives x = 460 / 1080 = 0.426 and y = 1300 / 1920 = 0.677.
 * The look comes last, so it can replace the fades and the missing stroke.
 */
const presetLayer = (id: string, [left, top, width, height]: Place, look: Look): FreeformLayer => ({
  ...createTextLayer(id),
  x: (left + width / 2) / DESIGN_CANVAS.width,
  y: (top + height / 2) / DESIGN_CANVAS.height,
  width: width / DESIGN_CANVAS.width,
  height: height / DESIGN_CANVAS.height,
  strokeWidth: 0,
  effectIn: 'fade',
  effectOut: 'fade',
  ...look,
})

/**
 * `useLayerName` finds a given name by the exact id and name, and `useSampleText` a sample by its
 * exact words. Whoever rewords one here must change the key there too, or the Vietnamese stays on
 * an English page.
 */
const text = (id: string, name: string, place: Place, sample: string, look: Look) =>
  presetLayer(id, place, { name, text: sample, align: 'left', stands: 'top', ...look })

const box = (id: string, name: string, place: Place, background: string, look: Look) =>
  presetLayer(id, place, { kind: 'box', name, text: '', background, ...look })

const image = (id: string, name: string, place: Place, address: string, look: Look = {}) =>
  presetLayer(id, place, { kind: 'image', name, text: '', image: address, ...look })

/** It is there from the first frame on. */
const AT_ONCE: Look = { start: 0, effectIn: 'none' }
const TITLE: Look = { ...AT_ONCE, fontSize: 68, lineHeight: 1.18 }
/**
 * The 60 seconds are more than any design here lasts, so the text stays to the end. In the intro
 * of 2.5 seconds it is seen for min(60, 2.5 - 0.3) = 2.2.
 */
const SECOND: Look = { fontSize: 44, fontWeight: 700, lineHeight: 1.3, start: 0.3, duration: 60 }

const ON_PAPER = ['torn-title', 'torn-desc']
const ON_STRIP = ['torn-slogan1', 'torn-slogan2']
/**
 * Has two halves: title and description are there from 0 to 5, and the slogans follow at 5 on a
 * strip of their own. The description spreads `AT_ONCE` after `SECOND`, which turns its start from
 * 0.3 to 0. Both texts of the first half have their foot at 1440 (1090 + 350 and 1320 + 120), so
 * the title has to name the description in `makesRoomFor`.
 */
const TORN = preset('torn', 'tiktokTorn', 10, [
  image('torn-band', 'Giấy lót', [30, 1100, 860, 400], tornBox('#E84382'), {
    ...AT_ONCE,
    goesWith: ON_PAPER,
    rotation: -2,
    around: { above: 56, below: 70, beside: 62 },
  }),
  image('torn-box', 'Ô giấy xé', [30, 1100, 860, 400], tornBox('#0E0E0E'), {
    ...AT_ONCE,
    goesWith: ON_PAPER,
    around: { above: 54, below: 54, beside: 60 },
  }),
  text('torn-title', 'Tiêu đề', [96, 1090, 750, 350], '3 mẹo phối đồ ai cũng mê', {
    ...TITLE,
    stands: 'bottom',
    makesRoomFor: 'torn-desc',
    duration: 5,
  }),
  text('torn-desc', 'Mô tả', [96, 1320, 750, 120], 'Chỉ cần những món có sẵn trong tủ', {
    ...SECOND,
    ...AT_ONCE,
    color: '#FF9CC6',
    stands: 'bottom',
    duration: 5,
  }),
  image('torn-strip', 'Dải giấy', [30, 1100, 860, 400], tornBox('#E84382'), {
    goesWith: ON_STRIP,
    around: { above: 50, below: 50, beside: 60 },
  }),
  text('torn-slogan1', 'Khẩu hiệu dòng 1', [96, 1320, 750, 120], 'Lưu lại xem sau', {
    ...SECOND,
    fontWeight: 900,
    stands: 'bottom',
    makesRoomFor: 'torn-slogan2',
    start: 5,
  }),
  text('torn-slogan2', 'Khẩu hiệu dòng 2', [96, 1320, 750, 120], 'Theo dõi shop nhé', {
    ...SECOND,
    stands: 'bottom',
    start: 5,
  }),
])

/**
 * Ids of layers in the design below; they must be spelled as they are there.
 */
const IN_GRADIENT = ['gradient-text', 'gradient-note']
/**
 * Title and note share the foot at 1540, as 1190 + 350 and 1420 + 120. The bar ends at 72 + 10 =
 * 82, which leaves 26 pixels before the text at 108.
 */
const GRADIENT = preset('gradient', 'tiktokGradient', 5, [
  box('gradient-block', 'Khối màu', [0, 1200, 1080, 720], '#BE185D', {
    ...AT_ONCE,
    fill2: '#701A3F',
    fadeTop: true,
    goesWith: IN_GRADIENT,
    around: { above: 90, below: 1920, beside: null },
  }),
  box('gradient-bar', 'Thanh nhấn', [72, 1300, 10, 160], '#FDE047', {
    ...AT_ONCE,
    radius: 5,
    goesWith: ['gradient-text'],
    around: { above: -10, below: -10, beside: null },
  }),
  text('gradient-text', 'Tiêu đề', [108, 1190, 780, 350], 'Mặc đẹp mỗi ngày chỉ với 3 món đồ', {
    ...TITLE,
    stands: 'bottom',
    makesRoomFor: 'gradient-note',
  }),
  text('gradient-note', 'Mô tả', [108, 1420, 780, 120], 'Món số 2 nhà ai cũng có', {
    ...SECOND,
    ...AT_ONCE,
    stands: 'bottom',
  }),
])

/**
 * Title, divider and subtitle have their middle at 540: 110 + 430, 480 + 60 and 190 + 350. The id
 * `intro-subtitle` also stands in `GIVEN_NAMES`, by which the name in older designs is known.
 */
const INTRO = preset('intro', 'tiktokIntro', 2.5, [
  box('intro-scrim', 'Lớp tối', [0, 0, 1080, 1920], '#2A0A1E', {
    ...AT_ONCE,
    opacity: 0.55,
    goesWith: ['intro-title', 'intro-subtitle'],
  }),
  text('intro-title', 'Tiêu đề', [110, 380, 860, 420], 'Bí mật\nđược bật mí', {
    ...TITLE,
    fontSize: 96,
    lineHeight: 1.12,
    align: 'center',
    stands: 'bottom',
  }),
  box('intro-divider', 'Gạch ngăn', [480, 836, 120, 10], '#FE2C55', {
    radius: 5,
    goesWith: ['intro-subtitle'],
    effectIn: 'zoom',
  }),
  text('intro-subtitle', 'Dòng phụ', [190, 880, 700, 150], 'Xem đến cuối đừng bỏ lỡ', {
    ...SECOND,
    align: 'center',
    effectIn: 'slide-up',
  }),
])

/**
 * Here the texts share their top edge, 224, instead of the foot, and the headline makes room for
 * the label.
 */
const NEWS = preset('news', 'tiktokNews', 5, [
  box('news-bar', 'Thanh tin', [54, 200, 972, 300], '#0F172A', {
    ...AT_ONCE,
    radius: 20,
    shadow: true,
    goesWith: ['news-label', 'news-headline'],
    around: { above: 34, below: 34, beside: null },
  }),
  text('news-label', 'Nhãn', [90, 224, 900, 120], 'TIN NÓNG', {
    role: 'label',
    ...AT_ONCE,
    fontSize: 36,
    fontWeight: 800,
    lineHeight: 1.15,
    background: '#DC2626',
    radius: 10,
  }),
  text('news-headline', 'Tiêu đề', [90, 224, 900, 330], 'Cả phố xếp hàng vì món mới này', {
    ...TITLE,
    makesRoomFor: 'news-label',
  }),
])

/**
 * Colors in a drawing are written with a `#`, which would end the data of the address if it
 * weren't encoded.
 */
const svg = (drawing: string) => `data:image/svg+xml;utf8,${encodeURIComponent(drawing)}`
/**
 * The picture begins at 48 and the bubble at 60, so it juts out by 12 pixels. Heart and likes have
 * the same middle, 807 + 23 = 780 + 50 = 830.
 */
const COMMENT = preset('comment', 'tiktokComment', 4, [
  box('comment-bubble', 'Bong bóng', [60, 1110, 840, 372], '#FFFFFF', {
    ...AT_ONCE,
    radius: 40,
    shadow: true,
    goesWith: ['comment-user', 'comment-text', 'comment-likes'],
    around: { above: 34, below: 34, beside: 36 },
  }),
  image('comment-avatar', 'Ảnh đại diện', [48, 1150, 96, 96], svg(avatar), {
    ...AT_ONCE,
    goesWith: ['comment-text'],
  }),
  text('comment-user', 'Tên người bình luận', [200, 1120, 560, 44], '@nguoixem', {
    role: 'detail',
    ...AT_ONCE,
    fontSize: 34,
    fontWeight: 700,
    color: '#6B7280',
    stands: 'bottom',
  }),
  text('comment-text', 'Bình luận', [200, 1168, 560, 320], 'Áo này còn size M không shop ơi? 😍', {
    ...AT_ONCE,
    fontSize: 50,
    fontWeight: 600,
    lineHeight: 1.28,
    color: '#111827',
  }),
  image('comment-heart', 'Tim', [807, 1176, 46, 46], svg(heart), {
    ...AT_ONCE,
    goesWith: ['comment-likes'],
  }),
  text('comment-likes', 'Lượt thích', [780, 1228, 100, 40], '1.2K', {
    role: 'detail',
    ...AT_ONCE,
    fontSize: 32,
    fontWeight: 600,
    align: 'center',
    color: '#6B7280',
  }),
])

/** In the order in which they are offered. */
export const TITLE_PRESETS = [TORN, GRADIENT, INTRO, NEWS, COMMENT]

/** The design of whoever wants to begin with their own. */
export const DEFAULT_FREEFORM_CONFIG = mergeFreeformConfig(null)

/** Of all designs that the user can start from. */
export const FINISHED_LAYERS = [
  DEFAULT_FREEFORM_CONFIG,
  ...TITLE_PRESETS.map(({ config }) => config),
].flatMap(({ layers }) => layers)

/** The finished design that this one was made from; null where it was none. */
export const presetOf = ({ layers }: FreeformConfig): TitlePreset | null =>
  TITLE_PRESETS.find(({ id }) => layers.some((layer) => layer.id.startsWith(`${id}-`))) ?? null
