/*
 * Lets the user pick a layer of a freeform template and edit its settings; other templates get
 * their settings straight away. The toolbar and the row of buttons share one choice, which
 * DesignSettings receives as its layerId.
 */
import { useState } from 'react'
import { Button } from '../../../kit/controls/Button'
import { ownTextOf } from '../design/layerTexts'
import { DesignSettings } from '../editor/DesignSettings'
import { LayerLabel } from '../editor/LayerLabel'
import { LayerToolbar } from '../editor/LayerToolbar'
import { useTitleDesign } from '../editor/useTitleDesign'
import { isFreeform } from '../work/titleTemplates'
import { useTitleWorkflow } from '../workflow/titleWorkflow'

/** The settings of the template; where it has layers, those of one at a time. */
export function LayersEditor() {
  const { selectedConfig, selectedVideo } = useTitleWorkflow().state
  const { layers } = useTitleDesign().design
  // The first layer is only the starting value. A change of template gets a new one because the
  // parent mounts this editor again under another key.
  const [chosen, choose] = useState<string | undefined>(layers[0]?.id)
  if (!isFreeform(selectedConfig)) return <DesignSettings />
  // Layers a, b and c appear as a button for no layer, then c, b and a. The layer chosen at the
  // start is therefore the last button.
  return (
    <>
      <div className="flex flex-wrap items-center gap-2">
        <LayerToolbar
          texts={selectedVideo?.content.texts ?? ''}
          selected={chosen ? [chosen] : []}
          hasKeys={false}
          onPick={([id]) => choose(id)}
        />
      </div>
      <div className="flex flex-wrap gap-1">
        {[undefined, ...layers.toReversed()].map((layer) => (
          <Button
            key={layer?.id ?? ''}
            variant={layer?.id === chosen ? 'secondary' : 'ghost'}
            size="sm"
            aria-pressed={layer?.id === chosen}
            className="max-w-48 font-normal"
            onClick={() => choose(layer?.id)}
          >
            <LayerLabel
              layer={layer && { ...layer, text: ownTextOf(selectedConfig, layer) || layer.text }}
            />
          </Button>
        ))}
      </div>
      <DesignSettings layerId={chosen} />
    </>
  )
}
