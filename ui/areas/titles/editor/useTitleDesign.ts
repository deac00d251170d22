import { useAtom } from '@xstate/store-react'
import { type FreeformConfig, mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import { useWork } from '../../../project/work'
import { isFreeform, type TitleConfig } from '../work/titleTemplates'
import { titleWork } from '../work/titleWork'

const NO_LAYERS = mergeFreeformConfig({ layers: [] })
const designOf = (config: TitleConfig) => (isFreeform(config) ? config : NO_LAYERS)

/** The design of all titles. */
export function useTitleDesign() {
  const { state, actions } = useWork(titleWork)
  return {
    design: useAtom(state, ({ sharedConfig }) => designOf(sharedConfig)),
    /** `next` gets the present design, which may have changed while the user chose a file. */
    change(next: (present: FreeformConfig) => Partial<FreeformConfig>) {
      const present = designOf(state.get().sharedConfig)
      actions.handleSharedConfigChange({ ...present, ...next(present) })
    },
  }
}
