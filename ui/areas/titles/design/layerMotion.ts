import { NUMBERS } from '../../../../common/arithmetic'
import { type Movement, movementAt } from '../../../../common/titles/effects'
import {
  type FreeformConfig,
  type FreeformLayer,
  layerTiming,
} from '../../../../common/titles/freeformConfig'

/** How a layer is drawn at one moment. */
export interface FreeformFrame extends Movement<number> {
  visible: boolean
}

/** How a layer is drawn at this second of the video. */
export function freeformFrameAt(
  config: FreeformConfig,
  layer: FreeformLayer,
  sec: number,
): FreeformFrame {
  const { from, to } = layerTiming(config, layer)
  const visible = from <= sec && sec < to
  return { visible, ...movementAt(NUMBERS, { ...layer, from, to }, sec) }
}
