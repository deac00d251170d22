import { Clock, Image, Square, Type } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { FreeformLayer } from '../../../../common/titles/freeformConfig'
import { CutText } from '../../../kit/content/CutText'
import { useLayerName } from '../design/useLayerName'

const ICONS = { text: Type, image: Image, box: Square }

/** What the user calls a layer, or else how its text begins. Without a layer, the title as a whole. */
export function LayerLabel({ layer }: { layer?: FreeformLayer }) {
  const { t } = useTranslation()
  const layerName = useLayerName()
  const Icon = layer ? ICONS[layer.kind] : Clock
  const name = layer
    ? layerName(layer).trim() ||
      layer.text.trim().split('\n')[0] ||
      t(`autoThumbnail.freeform.${layer.kind}Layer`)
    : t('titleEditor.wholeTitle')
  return (
    <>
      <Icon aria-hidden className="size-4 shrink-0" />
      <CutText>{name}</CutText>
    </>
  )
}
