import {
  type FreeformConfig,
  freeformSnapshotSec,
  layerTiming,
} from '../../../../../common/titles/freeformConfig'
import type { TemplateArtProps } from '../overlayTemplate'
import { FreeformLayers } from './FreeformLayers'

/** A single layer in its place for the state "layer-<n>"; for any other, what shows at one moment. */
export function FreeformArt({ state, config, width, height }: TemplateArtProps<FreeformConfig>) {
  const only = /^layer-(\d+)$/.exec(state)?.[1]
  const now = freeformSnapshotSec(config)
  return (
    <FreeformLayers
      config={config}
      width={width}
      height={height}
      frameOf={(layer, index) => {
        const { from, to } = layerTiming(config, layer)
        const isShown = only === undefined ? from <= now && now < to : index === Number(only)
        return isShown ? undefined : null
      }}
    />
  )
}
