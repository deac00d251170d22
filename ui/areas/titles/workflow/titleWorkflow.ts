import { createContext, useContext } from 'react'
import { isVideoDesigned } from '../titleBatch'
import type { useTitleCardStore } from '../titleWork'

type TitleWorkflow = ReturnType<typeof useTitleCardStore> & {
  openEditor(path: string): void
}

export const TitleWorkflowContext = createContext<TitleWorkflow | null>(null)

/** The videos of the project and their titles, for the nodes of the canvas. */
export function useTitleWorkflow() {
  const workflow = useContext(TitleWorkflowContext)
  if (!workflow) throw new Error('A node of the title workflow stands outside of it.')
  const { videos, sharedConfig } = workflow.state
  const usable = videos.filter(({ fault }) => !fault)
  return {
    ...workflow,
    /** Without those that can't be exported. */
    usable,
    /** Those of them that have a text. */
    designed: usable.filter((video) => isVideoDesigned(sharedConfig, video)),
  }
}
