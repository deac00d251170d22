import { createContext, useContext } from 'react'
import { planExport } from '../../../project/exportWorkflow/exportPlan'
import { isVideoDesigned } from '../work/titleBatch'
import { useTitleCardStore } from '../work/titleWork'

/** The videos that get titles, and what an export has to do. */
export function useTitlePlan() {
  const store = useTitleCardStore()
  const { state } = store
  /** The videos that have a text. */
  const designed = state.videos.filter((video) => isVideoDesigned(state, video))
  const usable = state.videos.filter(({ fault }) => !fault)
  const plan = planExport(usable, state.exported, (video) => isVideoDesigned(state, video))
  return { ...store, designed, plan }
}

type TitleWorkflow = ReturnType<typeof useTitlePlan> & {
  openEditor(path: string): void
}

export const TitleWorkflowContext = createContext<TitleWorkflow | null>(null)

/** The videos of the project and their titles, for the nodes of the canvas. */
export function useTitleWorkflow(): TitleWorkflow {
  const workflow = useContext(TitleWorkflowContext)
  if (!workflow) throw new Error('A node of the title workflow stands outside of it.')
  return workflow
}
