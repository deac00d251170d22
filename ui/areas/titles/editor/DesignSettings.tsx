/*
 * Shows one of three forms: the fixed settings where the template isn't freeform, the fields of
 * the chosen layer, or the times of the whole title. Edits of a freeform design go through
 * `change` as functions of the present config, so `changeLayer` and `retimeTitle` can adapt the
 * times of title and layers together.
 */
import { changeLayer, retimeTitle } from '../design/layerTimes'
import { FreeformLayerFields } from '../panels/FreeformLayerFields'
import { TimingFields } from '../panels/TimingFields'
import { FixedSettings } from '../settings/FixedSettings'
import { isFreeform } from '../work/titleTemplates'
import { useTitleCardStore } from '../work/titleWork'
import { LayerLabel } from './LayerLabel'
import { useTitleDesign } from './useTitleDesign'

/** The settings of a layer, or else of the title as a whole. */
export function DesignSettings({ layerId }: { layerId?: string }) {
  const { state, actions } = useTitleCardStore()
  const { templateId, sharedConfig } = state
  const { design, change } = useTitleDesign()
  // Undefined without an id, and also once the layer with this id is gone; then the times of the
  // title are shown.
  const layer = design.layers.find(({ id }) => id === layerId)
  if (!isFreeform(sharedConfig)) {
    return (
      <FixedSettings
        templateId={templateId}
        config={sharedConfig}
        onChange={actions.handleSharedConfigChange}
      />
    )
  }
  return (
    <>
      <h2 className="flex items-center gap-2 font-medium">
        <LayerLabel layer={layer} />
      </h2>
      {layer ? (
        <FreeformLayerFields
          key={layerId}
          layer={layer}
          onChange={(changes) => change((present) => changeLayer(present, layer.id, changes))}
        />
      ) : (
        <TimingFields
          startSec={design.startSec}
          holdSec={design.holdSec}
          onStart={(start) => change((now) => retimeTitle(now, start, now.holdSec))}
          onHold={(hold) => change((now) => retimeTitle(now, now.startSec, hold))}
        />
      )}
    </>
  )
}
