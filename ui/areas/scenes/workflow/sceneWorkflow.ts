import { createContext, useContext } from 'react'
import { hasKeptPart, keptParts } from '../../../../common/scenes/edits'
import { type ExportPlan, planExport } from '../../../project/exportWorkflow/exportPlan'
import { isEdited } from '../work/sceneList'
import type { SceneState, SceneVideo } from '../work/sceneVideo'
import type { useSceneDetectorStore } from '../work/sceneWork'

type SceneWorkflow = ReturnType<typeof useSceneDetectorStore> & {
  plan: ExportPlan<SceneVideo>
  openEditor(path: string): void
}

export const SceneWorkflowContext = createContext<SceneWorkflow | null>(null)

/** The videos of the project, for the nodes of the canvas. */
export function useSceneWorkflow(): SceneWorkflow {
  const workflow = useContext(SceneWorkflowContext)
  if (!workflow) throw new Error('A node of the scene workflow stands outside of it.')
  return workflow
}

/** A video whose cuts are being looked for is left out until they are known. */
export function planScenes({ videos, exported, detections }: SceneState): ExportPlan<SceneVideo> {
  const usable = videos.filter(({ path, fault }) => !fault && !detections.has(path))
  const isReady = (video: SceneVideo) => isEdited(video) && hasKeptPart(video)
  return planExport(usable, exported, isReady, hasKeptPart)
}

export const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)

/** How much of a video there is to save. */
export const keptSecs = (video: SceneVideo) =>
  video.durationSecs
    ? sum(keptParts(video, video.durationSecs).map(({ start, end }) => end - start))
    : 1
