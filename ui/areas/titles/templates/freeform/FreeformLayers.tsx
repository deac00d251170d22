import {
  type FreeformConfig,
  type FreeformLayer,
  isLayerDrawable,
} from '../../../../../common/titles/freeformConfig'
import type { FreeformFrame } from '../../design/layerMotion'
import { OverlayGround } from '../overlayTemplate'
import { FreeformLayerView } from './FreeformLayerView'

interface FreeformLayersProps {
  config: FreeformConfig
  width: number
  height: number
  /** Null for one that isn't shown. Without a frame, a layer is in its place. */
  frameOf(layer: FreeformLayer, index: number): FreeformFrame | undefined | null
}

/** The layers of a design that have something to show, as a picture of one moment. */
export const FreeformLayers = ({ config, width, height, frameOf }: FreeformLayersProps) => (
  <OverlayGround width={width} height={height}>
    {config.layers.map((layer, index) => {
      const frame = isLayerDrawable(config, layer) ? frameOf(layer, index) : null
      return (
        frame !== null && (
          <FreeformLayerView
            // biome-ignore lint/suspicious/noArrayIndexKey: ids may repeat
            key={index}
            layer={layer}
            config={config}
            width={width}
            height={height}
            frame={frame}
          />
        )
      )
    })}
  </OverlayGround>
)
