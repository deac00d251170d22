import { useTranslation } from 'react-i18next'
import type { FreeformLayer } from '../../../../common/titles/freeformConfig'
import type { Language } from '../../../i18n/i18n'
import { useTexts } from '../../../i18n/useTexts'
import { FINISHED_LAYERS } from './presets'
import { useSampleText } from './useSampleText'

/** Layers keep their names with the design; those of the finished ones are Vietnamese. */
const NAMES: Record<Language, Partial<Record<string, string>>> = {
  vi: { 'Phụ đề': 'Dòng phụ' },
  en: {
    'Tiêu đề': 'Title',
    'Dòng phụ': 'Second line',
    'Mô tả': 'Description',
    'Phụ đề': 'Second line',
    Nhãn: 'Label',
    'Khẩu hiệu dòng 1': 'Slogan, line 1',
    'Khẩu hiệu dòng 2': 'Slogan, line 2',
    'Bình luận': 'Comment',
    'Tên người bình luận': 'Name of the viewer',
    'Lượt thích': 'Likes',
    'Dải giấy': 'Paper band',
    'Giấy lót': 'Paper behind',
    'Ô giấy xé': 'Torn paper',
    'Khối màu': 'Color block',
    'Thanh nhấn': 'Accent bar',
    'Lớp tối': 'Dark layer',
    'Gạch ngăn': 'Divider',
    'Thanh tin': 'News bar',
    'Bong bóng': 'Bubble',
    'Ảnh đại diện': 'Profile picture',
    Tim: 'Heart',
  },
}

/** In older designs the second line of an intro has the name of subtitles. */
const GIVEN_NAMES = [...FINISHED_LAYERS, { id: 'intro-subtitle', name: 'Phụ đề' }]

/** What the user calls a layer, or else how its text begins. */
export function useLayerLabel() {
  const { t } = useTranslation()
  const layerName = useLayerName()
  const sampleText = useSampleText()
  return (layer: FreeformLayer): string =>
    layerName(layer).trim() ||
    sampleText(layer.text).trim().split('\n')[0] ||
    t(`autoThumbnail.freeform.${layer.kind}Layer`)
}

/** Tells what a layer is called, in the language of the page unless the user has named it. */
export function useLayerName() {
  const names = useTexts(NAMES)
  return ({ id, name }: FreeformLayer): string => {
    const isGiven = GIVEN_NAMES.some((layer) => layer.id === id && layer.name === name)
    return (isGiven && names[name]) || name
  }
}
