import {
  type FreeformConfig,
  type FreeformLayer,
  MOST_LAYERS,
} from '../../../../common/titles/freeformConfig'
import { areaOf, arrangeTitle } from './arrangeTitle'
import { isBackdrop } from './layerShape'
import { bakeFreeformTexts } from './layerTexts'

/** How far a new layer goes up at a time to find a free place, as a fraction of the frame. */
const STEP = 0.02

/** Adds a layer where it hides none that is seen in a video with these texts, as long as there is room. */
export function addLayer(config: FreeformConfig, added: FreeformLayer): FreeformLayer[] {
  const taken = arrangeTitle(bakeFreeformTexts(config))
    .layers.filter((layer) => !isBackdrop(layer))
    .map(areaOf)
  const isFree = (y: number) => {
    const { top, bottom } = areaOf({ ...added, y })
    return taken.every((area) => bottom <= area.top || area.bottom <= top)
  }
  const places = Array.from(
    { length: Math.floor(added.y / STEP) },
    (_, way) => added.y - way * STEP,
  )
  const y = places.find(isFree) ?? added.y
  return [...config.layers, { ...added, y }].slice(0, MOST_LAYERS)
}
