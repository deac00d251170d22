import { useAtom } from '@xstate/store-react'
import { useMemo } from 'react'
import { type FreeformConfig, mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import { useWork } from '../../../project/work'
import { isFreeform, mergeDesign, type TitleConfig } from '../work/titleTemplates'
import { titleWork } from '../work/titleWork'

const NO_LAYERS = mergeFreeformConfig({ layers: [] })

/** A template that places its texts itself has times, but no layers. */
function designOf(config: TitleConfig): FreeformConfig {
  const { startSec, holdSec } = config
  return isFreeform(config) ? config : { ...NO_LAYERS, startSec, holdSec }
}

/** The design of all titles. */
export function useTitleDesign() {
  const { state, actions } = useWork(titleWork)
  const sharedConfig = useAtom(state, (latest) => latest.sharedConfig)
  return {
    design: useMemo(() => designOf(sharedConfig), [sharedConfig]),
    /** `next` gets the present design, which may have changed while the user chose a file. */
    change(next: (present: FreeformConfig) => Partial<FreeformConfig>) {
      const { templateId, sharedConfig: latest } = state.get()
      const present = designOf(latest)
      const changed = { ...present, ...next(present) }
      const { startSec, holdSec } = changed
      actions.handleSharedConfigChange(
        isFreeform(latest) ? changed : mergeDesign(templateId, { ...latest, startSec, holdSec }),
      )
    },
  }
}
