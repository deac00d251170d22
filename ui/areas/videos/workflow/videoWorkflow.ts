import { useSelector } from '@xstate/react'
import { createContext, useContext } from 'react'
import type { ContextFrom, SnapshotFrom } from 'xstate'
import type { OpenProject } from '../../../project/work'
import type { batchMachine } from '../work/batchMachine'
import type { BatchOutput } from '../work/batchOutputs'
import type { mediaPoolMachine } from '../work/mediaPoolMachine'
import type { VideoWork } from '../work/videoWork'

type OpenWorkflow = OpenProject & VideoWork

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

const NO_OUTPUTS: BatchOutput[] = []

/** The videos of the last batch; none while the next one is made. */
export const useShownOutputs = () =>
  useBatch((batch) => (isBusy(batch) ? NO_OUTPUTS : batch.context.outputs))
