import type { Node, NodeProps } from '@xyflow/react'
import { useTranslation } from 'react-i18next'
import { canvasCursorStyle, WorkflowCanvas } from '../../../kit/canvas/WorkflowCanvas'
import {
  makeResetNode,
  WorkflowResetContext,
  WorkflowResetNode,
} from '../../../kit/canvas/WorkflowResetNode'
import { makeWorkflowEdge, STEP_COLOR } from '../../../kit/canvas/workflowEdge'
import { StepLabel } from '../../../project/tutorial/StepLabel'
import { useNews } from '../../../project/work'
import { tiktokWork, useTikTokWork } from '../work/tiktokWork'
import { useQueueRows } from './queue/useQueueRows'
import { TikTokAccountsNode } from './TikTokAccountsNode'
import { TikTokPostNode } from './TikTokPostNode'
import { TikTokQueueNode } from './TikTokQueueNode'
import { TikTokSettingsNode } from './TikTokSettingsNode'
import { TikTokSignpost } from './TikTokSignpost'
import { TikTokVideosNode } from './TikTokVideosNode'
import { viewOf } from './useLeadTo'

type StepNodeType = Node<{ step: 1 | 2 | 3 | 4 }>

const TikTokStepNode = ({ data: { step } }: NodeProps<StepNodeType>) => (
  <StepLabel labelKey={`tiktokWorkflow.step${step}`} workflow="tiktok-workflow" />
)

const NODE_TYPES = {
  reset: WorkflowResetNode,
  step: TikTokStepNode,
  account: TikTokAccountsNode,
  videos: TikTokVideosNode,
  settings: TikTokSettingsNode,
  post: TikTokPostNode,
  results: TikTokQueueNode,
}

const TOP = -120
const GAP = 40
const X = { account: 0, videos: 440, settings: 1040, post: 1480, results: 1920 }

const label = (step: 1 | 2 | 3 | 4, x: number, width: number): StepNodeType => ({
  id: `step-${step}`,
  type: 'step',
  position: { x, y: TOP },
  style: { width },
  data: { step },
})

const card = (id: keyof typeof X, y = 0): Node => ({
  id,
  type: id,
  position: { x: X[id], y },
  data: {},
  style: canvasCursorStyle,
})

const NODES: Node[] = [
  label(1, X.account, 400),
  makeResetNode(X.videos - GAP, TOP), // lies over the end of the label
  card('account'),
  label(2, X.videos, 560),
  card('videos'),
  label(3, X.settings, 400),
  card('settings'),
  label(4, X.post, 400),
  card('post'),
  card('results', TOP + 36),
]

/** From the accounts over their videos and settings to the queue of all posts. */
export function TikTokWorkflowCanvas() {
  const { t } = useTranslation()
  const { actions, profiles, drafts, blocker, busy } = useTikTokWork()
  const { rows, markReset } = useQueueRows()
  const hasNews = useNews(tiktokWork)
  const hasVideos = Object.values(drafts).some(({ videos }) => videos.length > 0)

  function reset() {
    actions.resetDrafts()
    markReset()
  }

  return (
    <WorkflowResetContext
      value={hasVideos || rows.length > 0 ? { disabled: busy, onReset: reset } : null}
    >
      <WorkflowCanvas
        label={t('tools.tiktokWorkflow.name')}
        nodes={NODES}
        nodeTypes={NODE_TYPES}
        edges={[
          makeWorkflowEdge('account', 'videos', STEP_COLOR, profiles.length > 0),
          makeWorkflowEdge('videos', 'settings', STEP_COLOR, hasVideos),
          makeWorkflowEdge('settings', 'post', STEP_COLOR, blocker === null),
          makeWorkflowEdge('post', 'results', STEP_COLOR, rows.length > 0, busy),
        ]}
        due={viewOf(profiles.length === 0 ? 'account' : busy || hasNews ? 'results' : 'videos')}
        signpost={<TikTokSignpost />}
      />
    </WorkflowResetContext>
  )
}
