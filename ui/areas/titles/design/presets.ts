import { DESIGN_CANVAS } from '../../../../common/editor'
import {
  type FreeformConfig,
  type FreeformLayer,
  mergeFreeformConfig,
} from '../../../../common/titles/freeformConfig'
import { TORN_DEFAULT_FIGURE, tornBand, tornBox } from '../templates/torn/tornPaper'
import avatar from './commentAvatar.svg?raw'
import heart from './commentHeart.svg?raw'
import { createTextLayer } from './newLayers'

// Apps lay buttons over the right edge of a video, from its middle down, and a caption over its foot: no
// text stands there. Each has room for three lines, for the designs are made once for many videos.

/** A finished design to start from. */
export interface TitlePreset {
  /** Also what the ids of its layers begin with. */
  id: string
  nameKey: `autoThumbnail.templates.${Name}`
  config: FreeformConfig
}

type Name = 'tiktokTorn' | 'tiktokGradient' | 'tiktokIntro' | 'tiktokNews' | 'tiktokComment'

const preset = (id: string, name: Name, holdSec: number, layers: FreeformLayer[]): TitlePreset => ({
  id,
  nameKey: `autoThumbnail.templates.${name}`,
  config: { startSec: 0, holdSec, layers, texts: '' },
})

type Look = Partial<FreeformLayer>

/** In pixels of the design. */
type Place = [left: number, top: number, width: number, height: number]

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

const text = (id: string, name: string, place: Place, sample: string, look: Look) =>
  presetLayer(id, place, { name, text: sample, ...look })

const box = (id: string, name: string, place: Place, background: string, look: Look) =>
  presetLayer(id, place, { kind: 'box', name, text: '', background, ...look })

const image = (id: string, name: string, place: Place, address: string, look: Look = {}) =>
  presetLayer(id, place, { kind: 'image', name, text: '', image: address, ...look })

const BAND: Place = [0, 1197, 1080, 723]
const TORN = preset('torn', 'tiktokTorn', 10, [
  image('torn-band', 'Dải giấy', BAND, tornBand('#E84382'), { duration: 10 }),
  image('torn-figure', 'Hoạ tiết', BAND, TORN_DEFAULT_FIGURE, { duration: 10 }),
  image('torn-box', 'Ô giấy xé', [38, 1070, 1004, 511], tornBox('#0E0E0E'), { effectIn: 'reveal' }),
  text('torn-title', 'Tiêu đề', [94, 1134, 806, 160], '3 MẸO PHỐI ĐỒ AI CŨNG MÊ', {
    ...{ fontSize: 62, lineHeight: 1.15, align: 'left', color: '#FF5CA8' },
    ...{ start: 0.4, duration: 4.6 },
  }),
  text('torn-desc', 'Mô tả', [94, 1330, 806, 180], 'Chỉ cần những món có sẵn trong tủ nhà bạn!', {
    ...{ fontSize: 44, fontWeight: 700, lineHeight: 1.32, align: 'left' },
    ...{ start: 0.5, duration: 4.5 },
  }),
  text('torn-slogan1', 'Khẩu hiệu dòng 1', [160, 1465, 760, 53], 'LƯU LẠI XEM SAU', {
    fontSize: 42,
    start: 5,
  }),
  text('torn-slogan2', 'Khẩu hiệu dòng 2', [160, 1530, 760, 53], 'THEO DÕI SHOP NHÉ', {
    fontSize: 42,
    start: 5,
  }),
])

const GRADIENT = preset('gradient', 'tiktokGradient', 5, [
  box('gradient-block', 'Khối màu', [0, 1000, 1080, 920], '#6D28D9', {
    fill2: '#E11D74',
    fadeTop: true,
  }),
  box('gradient-bar', 'Thanh nhấn', [60, 1190, 12, 160], '#FDE047', {
    radius: 6,
    effectIn: 'slide-up',
  }),
  text('gradient-text', 'Tiêu đề', [100, 1180, 800, 180], 'MẶC ĐẸP MỖI NGÀY CHỈ VỚI 3 MÓN ĐỒ', {
    fontSize: 66,
    lineHeight: 1.18,
    align: 'left',
    effectIn: 'slide-up',
  }),
  text('gradient-note', 'Mô tả', [100, 1430, 800, 60], 'Món số 2 nhà ai cũng có', {
    ...{ fontSize: 44, fontWeight: 600, lineHeight: 1.35, align: 'left' },
    ...{ start: 0.3, effectIn: 'slide-up' },
  }),
])

const INTRO = preset('intro', 'tiktokIntro', 2.5, [
  box('intro-scrim', 'Lớp tối', [0, 0, 1080, 1920], '#09090B', { opacity: 0.72, effectIn: 'none' }),
  text('intro-title', 'Tiêu đề', [80, 520, 920, 240], 'BÍ MẬT\nĐƯỢC BẬT MÍ', {
    fontSize: 94,
    lineHeight: 1.13,
    effectIn: 'zoom',
  }),
  box('intro-divider', 'Gạch ngăn', [480, 862, 120, 10], '#FE2C55', { radius: 5 }),
  text('intro-subtitle', 'Phụ đề', [140, 920, 800, 65], 'Xem đến cuối đừng bỏ lỡ', {
    fontSize: 52,
    fontWeight: 700,
    lineHeight: 1.3,
    color: '#FDE047',
  }),
])

const NEWS = preset('news', 'tiktokNews', 5, [
  box('news-bar', 'Thanh tin', [54, 292, 972, 224], '#0F172A', {
    radius: 14,
    shadow: true,
    effectIn: 'slide-right',
  }),
  text('news-label', 'Nhãn', [54, 206, 972, 64], 'TIN NÓNG', {
    role: 'label',
    ...{ fontSize: 42, lineHeight: 1.15, letterSpacing: 0.04, align: 'left' },
    ...{ background: '#DC2626', radius: 14, effectIn: 'slide-right' },
  }),
  text('news-headline', 'Tiêu đề', [90, 292, 900, 224], 'CẢ PHỐ XẾP HÀNG VÌ MÓN MỚI NÀY', {
    ...{ fontSize: 58, fontWeight: 800, lineHeight: 1.16, align: 'left' },
    ...{ effectIn: 'slide-right' },
  }),
])

const svg = (drawing: string) => `data:image/svg+xml;utf8,${encodeURIComponent(drawing)}`
const QUESTION = 'Khoan đã, cái này thật hay đùa vậy trời 😳'
const together = (layer: FreeformLayer): FreeformLayer => ({ ...layer, effectIn: 'slide-up' })
// Without a name and a number of likes, nothing seems to be missing: the comment stands in the middle.
const COMMENT = preset(
  'comment',
  'tiktokComment',
  4,
  [
    box('comment-bubble', 'Bong bóng', [60, 1110, 840, 372], '#FFFFFF', {
      radius: 38,
      shadow: true,
    }),
    image('comment-avatar', 'Ảnh đại diện', [98, 1248, 96, 96], svg(avatar)),
    text('comment-user', 'Tên người bình luận', [98, 1134, 664, 44], '@nguoixem', {
      role: 'detail',
      fontSize: 36,
      fontWeight: 700,
      align: 'left',
      color: '#6B7280',
    }),
    text('comment-text', 'Bình luận', [222, 1181, 560, 230], QUESTION, {
      fontSize: 48,
      fontWeight: 600,
      lineHeight: 1.28,
      align: 'left',
      color: '#111827',
    }),
    image('comment-heart', 'Tim', [812, 1273, 46, 46], svg(heart)),
    text('comment-likes', 'Lượt thích', [785, 1329, 100, 33], '1.2K', {
      role: 'detail',
      fontSize: 33,
      fontWeight: 600,
      lineHeight: 1,
      color: '#6B7280',
    }),
  ].map(together),
)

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
