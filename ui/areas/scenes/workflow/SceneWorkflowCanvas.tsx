import type { Edge, Node, NodeProps } from '@xyflow/react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { EDITED_VIDEOS_DIR } from '../../../../common/projects'
import { joinHostPath } from '../../../client/ipcClient'
import { useWorkflowResetMark } from '../../../kit/canvas/useWorkflowResetMark'
import { canvasCursorStyle, WorkflowCanvas } from '../../../kit/canvas/WorkflowCanvas'
import {
  makeResetNode,
  ResetOnlyNode,
  WorkflowResetContext,
} from '../../../kit/canvas/WorkflowResetNode'
import { makeWorkflowEdge, STEP_COLOR } from '../../../kit/canvas/workflowEdge'
import { useOpenProject } from '../../../project/activeProject'
import { NextStepNode } from '../../../project/nextStep/NextStepNode'
import { StepLabel } from '../../../project/tutorial/StepLabel'
import { SceneEditorDialog } from '../editor/SceneEditorDialog'
import { isEdited } from '../sceneList'
import type { SceneState } from '../sceneVideo'
import { useSceneDetectorStore } from '../sceneWork'
import { SceneEditNode } from './SceneEditNode'
import { SceneExportNode } from './SceneExportNode'
import { SceneResultsNode } from './SceneResultsNode'
import { SceneSignpost } from './SceneSignpost'
import { SceneVideosNode } from './SceneVideosNode'
import { SceneWorkflowContext, useSceneWorkflow } from './sceneWorkflow'
import { sceneOf } from './useLeadTo'
import { useSceneClipOutputs } from './useSceneClipOutputs'

type StepNodeType = Node<{ labelKey: `sceneWorkflow.step${1 | 2 | 3}` }>

const SceneStepLabelNode = ({ data: { labelKey } }: NodeProps<StepNodeType>) => (
  <StepLabel labelKey={labelKey} workflow="scene-workflow" />
)

const SceneNextNode = () => (
  <NextStepNode
    paths={useSceneWorkflow().clips.map(({ path }) => path)}
    unit="video"
    workflow="scene-workflow"
    arrowFrom="top"
  />
)

const SCENE_NODE_TYPES = {
  reset: ResetOnlyNode,
  step: SceneStepLabelNode,
  videos: SceneVideosNode,
  edit: SceneEditNode,
  export: SceneExportNode,
  results: SceneResultsNode,
  next: SceneNextNode,
}

const TOP = -120
const WIDTH = 480
const COLUMN = WIDTH + 40
const STEP_3_Y = 200
const RESULTS_Y = TOP + 36

const label = (number: 1 | 2 | 3, x: number, y: number): StepNodeType => ({
  id: `step-${number}`,
  type: 'step',
  position: { x, y },
  data: { labelKey: `sceneWorkflow.step${number}` },
})

const card = (id: keyof typeof SCENE_NODE_TYPES, x: number, y: number): Node => ({
  id,
  type: id,
  position: { x, y },
  data: {},
  style: canvasCursorStyle,
})

const SCENE_WORKFLOW_NODES: Node[] = [
  makeResetNode(WIDTH, TOP),
  label(1, 0, TOP),
  card('videos', 0, 0),
  label(2, COLUMN, TOP),
  card('edit', COLUMN, -28),
  label(3, COLUMN, STEP_3_Y),
  card('export', COLUMN, STEP_3_Y + 92),
  card('results', 2 * COLUMN, RESULTS_Y),
  card('next', 2 * COLUMN + 20, RESULTS_Y + 532),
]

/** From long videos to their clips: what is cut, how, and where that leads. */
export function SceneWorkflowCanvas() {
  const { t } = useTranslation()
  const { dir } = useOpenProject()
  const store = useSceneDetectorStore()
  const { state, actions } = store
  const [editedPath, openEditor] = useState<string | null>(null)
  const { resetAt, markReset } = useWorkflowResetMark(
    joinHostPath(dir, EDITED_VIDEOS_DIR),
    'scene-workflow',
  )
  const clips = useSceneClipOutputs(dir, resetAt, state.splitting)
  const reset = {
    disabled: state.busy,
    onReset() {
      actions.handleClearVideos()
      openEditor(null)
      markReset()
    },
  }
  const hasNews = state.splitting || state.summary !== null
  return (
    <SceneWorkflowContext value={{ ...store, clips, openEditor }}>
      <WorkflowResetContext value={state.videos.length > 0 || clips.length > 0 ? reset : null}>
        <WorkflowCanvas
          label={t('tools.sceneWorkflow.name')}
          nodes={SCENE_WORKFLOW_NODES}
          nodeTypes={SCENE_NODE_TYPES}
          edges={edgesOf(store.state, clips.length > 0)}
          due={sceneOf(hasNews ? 'results' : 'videos')}
          signpost={<SceneSignpost />}
        />
      </WorkflowResetContext>
      <SceneEditorDialog activePath={editedPath} onActivePathChange={openEditor} />
    </SceneWorkflowContext>
  )
}

/** An arrow lights up as soon as the step where it starts has what the next one needs. */
const edgesOf = ({ videos, splitting }: SceneState, hasClips: boolean): Edge[] => [
  makeWorkflowEdge('videos', 'edit', STEP_COLOR, videos.length > 0),
  makeWorkflowEdge('edit', 'export', STEP_COLOR, videos.some(isEdited)),
  makeWorkflowEdge('export', 'results', STEP_COLOR, splitting || hasClips, splitting),
  makeWorkflowEdge('results', 'next', STEP_COLOR, hasClips),
]
