import { useAtom } from '@xstate/store-react'
import { useMemo } from 'react'
import { type FreeformConfig, mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import { useWork } from '../../../project/work'
import { isFreeform, mergeDesign, type TitleConfig } from '../work/titleTemplates'
import type { TitleState } from '../work/titleVideo'
import { titleWork } from '../work/titleWork'
import { timedFor, withOwnTimes } from '../work/videoTimes'

const NO_LAYERS = mergeFreeformConfig({ layers: [] })

/** A template that places its texts itself has times, but no layers. */
function designOf(config: TitleConfig): FreeformConfig {
  const { startSec, holdSec } = config
  return isFreeform(config) ? config : { ...NO_LAYERS, startSec, holdSec }
}

const secsOf = ({ selectedVideo }: TitleState) => selectedVideo?.durationSec ?? null

/** The design of all titles, as it is timed in the selected video. */
export function useTitleDesign() {
  const { state, actions } = useWork(titleWork)
  const sharedConfig = useAtom(state, (latest) => latest.sharedConfig)
  const secs = useAtom(state, secsOf)
  return {
    design: useMemo(() => designOf(timedFor(sharedConfig, secs)), [sharedConfig, secs]),
    /** `next` gets the present design, which may have changed while the user chose a file. */
    change(next: (present: FreeformConfig) => Partial<FreeformConfig>) {
      const { templateId, sharedConfig: latest } = state.get()
      const present = designOf(timedFor(latest, secsOf(state.get())))
      const changed = { ...present, ...next(present) }
      const { startSec, holdSec } = changed
      actions.handleSharedConfigChange(
        isFreeform(latest)
          ? withOwnTimes(latest, present, changed)
          : mergeDesign(templateId, { ...latest, startSec, holdSec }),
      )
    },
  }
}
