import { useSelector } from '@xstate/react'
import { createContext, useContext } from 'react'
import type { ContextFrom, SnapshotFrom } from 'xstate'
import type { ProjectFile } from '../../../../common/projects'
import { useOutputs } from '../../../project/outputs/workflowOutputs'
import type { OpenProject } from '../../../project/work'
import type { batchMachine } from '../work/batchMachine'
import { byBatch, type MadeVideos } from '../work/batchOutputs'
import type { mediaPoolMachine } from '../work/mediaPoolMachine'
import type { VideoWork } from '../work/videoWork'

interface OpenWorkflow extends OpenProject, VideoWork {
  /** Null until they are listed. */
  made: MadeVideos | null
}

export const VideoWorkflowContext = createContext<OpenWorkflow | null>(null)

/** The project whose videos are made, for the nodes of the canvas. */
export function useVideoWorkflow(): OpenWorkflow {
  const project = useContext(VideoWorkflowContext)
  if (!project) throw new Error('A node of the video workflow stands outside of it.')
  return project
}

export const useMediaPool = <Value>(
  select: (context: ContextFrom<typeof mediaPoolMachine>) => Value,
): Value => useSelector(useVideoWorkflow().mediaPoolRef, ({ context }) => select(context))

type Batch = SnapshotFrom<typeof batchMachine>

export const useBatch = <Value>(select: (batch: Batch) => Value): Value =>
  useSelector(useVideoWorkflow().batchRef, select)

export const isPreparing = (batch: Batch) => batch.matches({ run: 'preparing' })

export const isRendering = (batch: Batch) => batch.matches({ run: 'rendering' })

export const isBusy = (batch: Batch) => isPreparing(batch) || isRendering(batch)

/** The videos that the batches of a project have made, as far as they are still there. */
export function useMadeVideos({ dir }: OpenProject, { batchRef }: VideoWork): MadeVideos | null {
  const batches = useSelector(batchRef, ({ context }) => context.batches)
  const { videos, isCurrent } = useOutputs(dir, 'batch', useSelector(batchRef, isBusy))
  return isCurrent ? byBatch(videos, batches) : null
}

const NO_OUTPUTS: ProjectFile[] = []

/** The videos of the last batch; none while the next one is made. */
export function useShownOutputs(): ProjectFile[] {
  const { made } = useVideoWorkflow()
  return useBatch(isBusy) || !made ? NO_OUTPUTS : made.latest
}
