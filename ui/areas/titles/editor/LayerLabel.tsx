/*
 * Shows an icon and a name for a layer, or a clock and a general label for the whole title.
 */
import { Clock, Image, Square, Type } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { FreeformLayer } from '../../../../common/titles/freeformConfig'
import { CutText } from '../../../kit/content/CutText'
import { useLayerLabel } from '../design/useLayerName'

/**
 * Has an entry for each kind of layer, as `LayerLabel` looks the icon up by `kind`.
 */
const ICONS = { text: Type, image: Image, box: Square }

/** Without a layer, the title as a whole. */
export function LayerLabel({ layer }: { layer?: FreeformLayer }) {
  const { t } = useTranslation()
  const layerLabel = useLayerLabel()
  const Icon = layer ? ICONS[layer.kind] : Clock
  return (
    <>
      <Icon aria-hidden className="size-4 shrink-0" />
      <CutText>{layer ? layerLabel(layer) : t('titleEditor.wholeTitle')}</CutText>
    </>
  )
}
