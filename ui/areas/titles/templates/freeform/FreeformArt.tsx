import {
  type FreeformConfig,
  freeformSnapshotSec,
  isLayerDrawable,
  layerTiming,
} from '../../../../../common/titles/freeformConfig'
import { OverlayGround, type TemplateArtProps } from '../overlayTemplate'
import { FreeformLayerView } from './FreeformLayerView'

/** A single layer in its place for the state "layer-<n>"; for any other, what shows at one moment. */
export function FreeformArt({ state, config, width, height }: TemplateArtProps<FreeformConfig>) {
  const only = /^layer-(\d+)$/.exec(state)?.[1]
  const now = freeformSnapshotSec(config)
  const shown = config.layers.filter((layer, index) => {
    if (!isLayerDrawable(config, layer)) return false
    if (only !== undefined) return index === Number(only)
    const { from, to } = layerTiming(config, layer)
    return from <= now && now < to
  })
  return (
    <OverlayGround width={width} height={height}>
      {shown.map((layer) => (
        <FreeformLayerView
          key={config.layers.indexOf(layer)} // ids may repeat
          layer={layer}
          config={config}
          width={width}
          height={height}
        />
      ))}
    </OverlayGround>
  )
}
