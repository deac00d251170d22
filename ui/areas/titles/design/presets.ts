import {
  FREEFORM_CANVAS,
  type FreeformConfig,
  type FreeformLayer,
  mergeFreeformConfig,
} from '../../../../common/titles/freeformConfig'
import { TORN_DEFAULT_FIGURE, tornBand, tornBox } from '../templates/torn/tornPaper'
import heart from './commentHeart.svg?raw'
import { createTextLayer } from './newLayers'

export const DEFAULT_FREEFORM_CONFIG = mergeFreeformConfig(null)

/** A finished design to start from. */
export interface TitlePreset {
  /** Also the beginning of its layers' ids. */
  id: string
  nameKey: `autoThumbnail.templates.${'tiktokTorn' | 'tiktokGradient' | 'tiktokIntro' | 'tiktokNews' | 'tiktokComment'}`
  config: FreeformConfig
}

/** In pixels of the design. */
interface Rectangle {
  left: number
  top: number
  width: number
  height: number
}

/** Apps lay buttons over the right edge of a video from its middle down, and a caption over its foot. */
export const presetLayer = (
  id: string,
  { left, top, width, height }: Rectangle,
  look: Partial<FreeformLayer>,
): FreeformLayer => ({
  ...createTextLayer(id),
  x: (left + width / 2) / FREEFORM_CANVAS.width,
  y: (top + height / 2) / FREEFORM_CANVAS.height,
  width: width / FREEFORM_CANVAS.width,
  height: height / FREEFORM_CANVAS.height,
  strokeWidth: 0,
  effectIn: 'fade',
  effectOut: 'fade',
  ...look,
})

const at = (left: number, top: number, width: number, height: number): Rectangle => ({
  left,
  top,
  width,
  height,
})

const GRADIENT_PRESET: TitlePreset = {
  id: 'gradient',
  nameKey: 'autoThumbnail.templates.tiktokGradient',
  config: {
    startSec: 0,
    holdSec: 5,
    texts: '',
    layers: [
      presetLayer('gradient-block', at(0, 1000, 1080, 920), {
        ...{ kind: 'box', name: 'Khối màu', text: '' },
        ...{ background: '#6D28D9', fill2: '#E11D74', fadeTop: true },
      }),
      presetLayer('gradient-bar', at(60, 1210, 12, 160), {
        ...{ kind: 'box', name: 'Thanh nhấn', text: '' },
        ...{ background: '#FDE047', radius: 6, effectIn: 'slide-up' },
      }),
      presetLayer('gradient-text', at(100, 1200, 800, 180), {
        ...{ name: 'Tiêu đề', text: 'MẶC ĐẸP MỖI NGÀY CHỈ VỚI 3 MÓN ĐỒ' },
        ...{ fontSize: 68, lineHeight: 1.18, align: 'left', effectIn: 'slide-up' },
      }),
      presetLayer('gradient-note', at(100, 1430, 800, 60), {
        ...{ name: 'Mô tả', text: 'Món số 2 nhà ai cũng có' },
        ...{ fontSize: 44, fontWeight: 600, lineHeight: 1.35, align: 'left' },
        ...{ start: 0.3, effectIn: 'slide-up' },
      }),
    ],
  },
}

const INTRO_PRESET: TitlePreset = {
  id: 'intro',
  nameKey: 'autoThumbnail.templates.tiktokIntro',
  config: {
    startSec: 0,
    holdSec: 2.5,
    texts: '',
    layers: [
      presetLayer('intro-scrim', at(0, 0, 1080, 1920), {
        ...{ kind: 'box', name: 'Lớp tối', text: '' },
        ...{ background: '#09090B', opacity: 0.72, effectIn: 'none' },
      }),
      presetLayer('intro-title', at(80, 540, 920, 240), {
        ...{ name: 'Tiêu đề', text: 'BÍ MẬT ĐƯỢC BẬT MÍ' },
        ...{ fontSize: 112, lineHeight: 1.15, effectIn: 'zoom' },
      }),
      presetLayer('intro-divider', at(480, 860, 120, 10), {
        ...{ kind: 'box', name: 'Gạch ngăn', text: '' },
        ...{ background: '#FE2C55', radius: 5 },
      }),
      presetLayer('intro-subtitle', at(140, 920, 800, 65), {
        ...{ name: 'Phụ đề', text: 'Xem đến cuối đừng bỏ lỡ' },
        ...{ fontSize: 52, fontWeight: 700, lineHeight: 1.3, color: '#FDE047' },
      }),
    ],
  },
}

const NEWS_PRESET: TitlePreset = {
  id: 'news',
  nameKey: 'autoThumbnail.templates.tiktokNews',
  config: {
    startSec: 0,
    holdSec: 5,
    texts: '',
    layers: [
      presetLayer('news-bar', at(54, 278, 972, 212), {
        ...{ kind: 'box', name: 'Thanh tin', text: '' },
        ...{ background: '#0F172A', radius: 14, shadow: true, effectIn: 'slide-right' },
      }),
      presetLayer('news-label', at(54, 204, 972, 64), {
        ...{ name: 'Nhãn', text: 'TIN NÓNG', background: '#DC2626', radius: 14 },
        ...{ fontSize: 42, lineHeight: 1.15, letterSpacing: 0.04, align: 'left' },
        ...{ effectIn: 'slide-right' },
      }),
      presetLayer('news-headline', at(90, 278, 900, 212), {
        ...{ name: 'Tiêu đề', text: 'CẢ PHỐ XẾP HÀNG VÌ MÓN MỚI NÀY' },
        ...{ fontSize: 58, fontWeight: 800, lineHeight: 1.16, align: 'left' },
        ...{ effectIn: 'slide-right' },
      }),
    ],
  },
}

const COMMENT_HEART_IMAGE = `data:image/svg+xml;utf8,${encodeURIComponent(heart)}`

const COMMENT_PRESET: TitlePreset = {
  id: 'comment',
  nameKey: 'autoThumbnail.templates.tiktokComment',
  config: {
    startSec: 0,
    holdSec: 4,
    texts: '',
    layers: [
      presetLayer('comment-bubble', at(60, 1120, 840, 340), {
        ...{ kind: 'box', name: 'Bong bóng', text: '' },
        ...{ background: '#FFFFFF', radius: 38, shadow: true },
      }),
      presetLayer('comment-avatar', at(98, 1160, 96, 96), {
        ...{ kind: 'box', name: 'Ảnh đại diện', text: '' },
        ...{ background: '#FE2C55', radius: 48 },
      }),
      presetLayer('comment-initial', at(98, 1183, 96, 50), {
        ...{ name: 'Chữ cái đầu', text: 'N' },
        ...{ fontSize: 50, fontWeight: 800, lineHeight: 1 },
      }),
      presetLayer('comment-user', at(222, 1158, 540, 44), {
        ...{ name: 'Tên người bình luận', text: '@nguoixem', color: '#6B7280' },
        ...{ fontSize: 36, fontWeight: 700, align: 'left' },
      }),
      presetLayer('comment-text', at(222, 1212, 560, 210), {
        ...{ name: 'Bình luận', text: 'Khoan đã, cái này thật hay đùa vậy trời 😳' },
        ...{ color: '#111827', fontSize: 52, fontWeight: 600, lineHeight: 1.3, align: 'left' },
      }),
      presetLayer('comment-heart', at(812, 1168, 46, 46), {
        ...{ kind: 'image', name: 'Tim', text: '', image: COMMENT_HEART_IMAGE },
      }),
      presetLayer('comment-likes', at(785, 1222, 100, 33), {
        ...{ name: 'Lượt thích', text: '1.2K', color: '#6B7280' },
        ...{ fontSize: 33, fontWeight: 600, lineHeight: 1 },
      }),
    ].map((layer) => ({ ...layer, effectIn: 'slide-up' })),
  },
}

const TORN_PRESET: TitlePreset = {
  id: 'torn',
  nameKey: 'autoThumbnail.templates.tiktokTorn',
  config: {
    startSec: 0,
    holdSec: 10,
    texts: '',
    layers: [
      presetLayer('torn-band', at(0, 1197, 1080, 723), {
        ...{ kind: 'image', name: 'Dải giấy', text: '' },
        ...{ image: tornBand('#E84382'), duration: 10 },
      }),
      presetLayer('torn-figure', at(0, 1197, 1080, 723), {
        ...{ kind: 'image', name: 'Hoạ tiết', text: '' },
        ...{ image: TORN_DEFAULT_FIGURE, duration: 10 },
      }),
      presetLayer('torn-box', at(38, 1070, 1004, 511), {
        ...{ kind: 'image', name: 'Ô giấy xé', text: '' },
        ...{ image: tornBox('#0E0E0E'), effectIn: 'reveal' },
      }),
      presetLayer('torn-title', at(94, 1120, 806, 160), {
        ...{ name: 'Tiêu đề', text: '3 MẸO PHỐI ĐỒ AI CŨNG MÊ', color: '#FF5CA8' },
        ...{ fontSize: 72, lineHeight: 1.15, align: 'left', start: 0.4, duration: 4.6 },
      }),
      presetLayer('torn-desc', at(94, 1310, 806, 180), {
        ...{
          name: 'Mô tả',
          text: 'Chỉ cần những món có sẵn trong tủ. Mẹo cuối cùng sẽ làm bạn bất ngờ!',
        },
        ...{
          fontSize: 46,
          fontWeight: 700,
          lineHeight: 1.35,
          align: 'left',
          start: 0.5,
          duration: 4.5,
        },
      }),
      presetLayer('torn-slogan1', at(38, 1465, 862, 53), {
        ...{ name: 'Khẩu hiệu dòng 1', text: 'LƯU LẠI XEM SAU' },
        ...{ fontSize: 46, lineHeight: 1.15, start: 5, duration: 5 },
      }),
      presetLayer('torn-slogan2', at(38, 1530, 862, 53), {
        ...{ name: 'Khẩu hiệu dòng 2', text: 'THEO DÕI SHOP NHÉ' },
        ...{ fontSize: 46, lineHeight: 1.15, start: 5, duration: 5 },
      }),
    ],
  },
}

/** In the order in which they are offered. */
export const TITLE_PRESETS = [
  TORN_PRESET,
  GRADIENT_PRESET,
  INTRO_PRESET,
  NEWS_PRESET,
  COMMENT_PRESET,
]
