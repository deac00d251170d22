import { createContext, useContext } from 'react'
import { hasKeptPart, keptParts } from '../../../../common/sceneEdits'
import { isEdited } from '../work/sceneList'
import type { SceneVideo } from '../work/sceneVideo'
import type { useSceneDetectorStore } from '../work/sceneWork'

type SceneWorkflow = ReturnType<typeof useSceneDetectorStore> & {
  openEditor(path: string): void
}

export const SceneWorkflowContext = createContext<SceneWorkflow | null>(null)

/** The videos of the project, for the nodes of the canvas. */
export function useSceneWorkflow(): SceneWorkflow {
  const workflow = useContext(SceneWorkflowContext)
  if (!workflow) throw new Error('A node of the scene workflow stands outside of it.')
  return workflow
}

/** Whether there is something to save of it that differs from the source. */
export const isExportableVideo = (video: SceneVideo) =>
  !video.fault && isEdited(video) && hasKeptPart(video)

/** Null until the length of the video is known. */
const partsToSave = (video: SceneVideo) =>
  video.durationSecs ? keptParts(video, video.durationSecs) : null

/** How many files a video becomes. */
export const exportFileCount = (video: SceneVideo) => partsToSave(video)?.length ?? 1

export const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)

/** How much of a video there is to save. */
export const keptSecs = (video: SceneVideo) =>
  sum(partsToSave(video)?.map(({ start, end }) => end - start) ?? [1])
