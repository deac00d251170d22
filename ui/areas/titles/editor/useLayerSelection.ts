import { useState } from 'react'
import type { FreeformConfig } from '../../../../common/titles/freeformConfig'
import { textLayers } from '../design/layerTexts'

/** The ids of the selected layers: in each new design, first its first text. */
export function useLayerSelection(design: FreeformConfig) {
  const [chosen, setChosen] = useState<string[] | null>(null)
  const present = chosen?.filter((id) => design.layers.some((layer) => layer.id === id))
  const isOfThisDesign = present && (present.length > 0 || chosen?.length === 0)
  return {
    selected: isOfThisDesign
      ? present
      : textLayers(design)
          .slice(0, 1)
          .map(({ id }) => id),
    select: setChosen,
  }
}
