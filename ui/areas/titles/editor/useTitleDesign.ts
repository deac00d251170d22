import { useAtom } from '@xstate/store-react'
import { useMemo } from 'react'
import { type FreeformConfig, mergeFreeformConfig } from '../../../../common/titles/freeformConfig'
import { useWork } from '../../../project/work'
import { isFreeform, mergeDesign } from '../work/titleTemplates'
import type { TitleState } from '../work/titleVideo'
import { titleWork } from '../work/titleWork'
import { timedFor, withOwnTimes } from '../work/videoTimes'

const NO_LAYERS = mergeFreeformConfig({ layers: [] })

type DesignState = Pick<TitleState, 'sharedConfig' | 'selectedConfig' | 'selectedVideo'>

/** A template that places its texts itself has times, but no layers. What the video says is no part of the design. */
function designIn({ sharedConfig, selectedConfig, selectedVideo }: DesignState): FreeformConfig {
  const config = timedFor(selectedConfig, selectedVideo?.durationSec ?? null)
  const { startSec, holdSec } = config
  return isFreeform(config) && isFreeform(sharedConfig)
    ? { ...config, texts: sharedConfig.texts }
    : { ...NO_LAYERS, startSec, holdSec }
}

/** The design of all titles, as it is timed in the selected video. */
export function useTitleDesign() {
  const { state, actions } = useWork(titleWork)
  const sharedConfig = useAtom(state, (latest) => latest.sharedConfig)
  const selectedConfig = useAtom(state, (latest) => latest.selectedConfig)
  const selectedVideo = useAtom(state, (latest) => latest.selectedVideo)
  return {
    design: useMemo(
      () => designIn({ sharedConfig, selectedConfig, selectedVideo }),
      [sharedConfig, selectedConfig, selectedVideo],
    ),
    /** `next` gets the present design, which may have changed while the user chose a file. */
    change(next: (present: FreeformConfig) => Partial<FreeformConfig>) {
      const { templateId, sharedConfig: latest } = state.get()
      const present = designIn(state.get())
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
