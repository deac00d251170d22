import { useState } from 'react'
import type { FreeformConfig } from '../../../../common/titles/freeformConfig'
import { textLayers } from '../design/layerTexts'

export type LayerSelection = ReturnType<typeof useLayerSelection>

/** Which layers are selected: until the user chooses, the text that matters most, in each design. */
export function useLayerSelection(design: FreeformConfig) {
  const [chosen, setChosen] = useState<string[] | null>(null)
  const selected = chosen?.filter((id) => design.layers.some((layer) => layer.id === id))
  const isGone = !selected || (selected.length === 0 && chosen?.length !== 0)
  return {
    selected: isGone
      ? textLayers(design)
          .slice(0, 1)
          .map(({ id }) => id)
      : selected,
    select: setChosen,
  }
}
