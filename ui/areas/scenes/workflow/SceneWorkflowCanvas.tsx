/*
 * Puts the four steps on the canvas and joins them through one context that holds the state, the
 * actions, the export plan and the way to the editor. The steps take no props; they read that
 * context, so they must be rendered inside it. Which video is open in the editor is kept here,
 * since both the edit step and the list can open it.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useWorkflowResetMark } from '../../../kit/canvas/useWorkflowResetMark'
import { useOpenProject } from '../../../project/activeProject'
import {
  ExportWorkflowCanvas,
  exportNodeTypes,
} from '../../../project/exportWorkflow/ExportWorkflowCanvas'
import { useNews } from '../../../project/work'
import { SceneEditorDialog } from '../editor/SceneEditorDialog'
import { isEdited } from '../work/sceneList'
import { sceneWork, useSceneDetectorStore } from '../work/sceneWork'
import { SceneEditNode } from './SceneEditNode'
import { SceneExportNode } from './SceneExportNode'
import { SceneResultsNode } from './SceneResultsNode'
import { SceneVideosNode } from './SceneVideosNode'
import { planScenes, SceneWorkflowContext } from './sceneWorkflow'
import { useSceneClipOutputs } from './useSceneClipOutputs'

/**
 * Made once, outside the component, so each render passes the same object and the same node
 * components.
 */
const SCENE_NODE_TYPES = exportNodeTypes({
  videos: SceneVideosNode,
  edit: SceneEditNode,
  export: SceneExportNode,
  results: SceneResultsNode,
})

/** From long videos to their clips: what is cut, how, and where that leads. */
export function SceneWorkflowCanvas() {
  const { t } = useTranslation()
  const { id, dir } = useOpenProject()
  const store = useSceneDetectorStore()
  const { videos, run, summary } = store.state
  // Worked out from the same state that the steps get, so the plan and the list hold the same
  // video objects and can be compared by identity.
  const plan = planScenes(store.state)
  // The path of the video in the editor; null means that it is closed.
  const [editedPath, openEditor] = useState<string | null>(null)
  const { resetAt, markReset } = useWorkflowResetMark(id, 'scene-workflow')
  const clips = useSceneClipOutputs(dir, resetAt, run !== null)
  // Clearing the list isn't enough: the editor could stay open on a video that is gone, and clips
  // saved earlier would still be listed. The mark sets `resetAt`, from which the clip list tells
  // what to hide. No saved file is deleted here.
  function reset() {
    store.actions.handleClearVideos()
    openEditor(null)
    markReset()
  }
  return (
    <SceneWorkflowContext value={{ ...store, plan, openEditor }}>
      <ExportWorkflowCanvas
        id="scene-workflow"
        texts="sceneWorkflow"
        nodeTypes={SCENE_NODE_TYPES}
        hasVideos={videos.length > 0}
        hasWork={videos.some(isEdited)}
        plan={plan}
        isBusy={run !== null}
        run={run}
        summary={summary}
        hasNews={useNews(sceneWork)}
        onExport={store.actions.handleExportOnly}
        onCancel={store.actions.handleCancel}
        news={
          run
            ? t('editWorkflow.savingProgress', { current: run.files.done, total: run.files.total })
            : t('editWorkflow.resultsTitle', { count: clips.length })
        }
        files={clips}
        onReset={reset}
      />
      <SceneEditorDialog activePath={editedPath} onActivePathChange={openEditor} />
    </SceneWorkflowContext>
  )
}
