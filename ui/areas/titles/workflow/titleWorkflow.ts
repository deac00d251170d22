import { createContext, useContext } from 'react'
import type { ExportPlan } from '../../../project/exportWorkflow/exportPlan'
import type { TitleVideo } from '../work/titleVideo'
import type { useTitleCardStore } from '../work/titleWork'

type TitleWorkflow = ReturnType<typeof useTitleCardStore> & {
  /** The videos that have a text. */
  designed: TitleVideo[]
  plan: ExportPlan<TitleVideo>
  openEditor(path: string): void
}

export const TitleWorkflowContext = createContext<TitleWorkflow | null>(null)

/** The videos of the project and their titles, for the nodes of the canvas. */
export function useTitleWorkflow(): TitleWorkflow {
  const workflow = useContext(TitleWorkflowContext)
  if (!workflow) throw new Error('A node of the title workflow stands outside of it.')
  return workflow
}
