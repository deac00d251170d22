/*
 * Draws the way from accounts to queue as cards on a canvas joined by edges. Work state and queue
 * rows are read on each render, and the edge flags, the offer to reset and the card that is due
 * follow from them. Without an account the account card is due; with nothing new to post, while
 * posts run or there is news, it is the results card; otherwise it is the videos card.
 */
import { useTranslation } from 'react-i18next'
import { placeSteps } from '../../../kit/canvas/placeSteps'
import { WorkflowCanvas } from '../../../kit/canvas/WorkflowCanvas'
import { WorkflowResetContext } from '../../../kit/canvas/WorkflowResetButton'
import { makeWorkflowEdge, STEP_COLOR } from '../../../kit/canvas/workflowEdge'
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

/**
 * The keys have to match the names in STEPS and the ends of the edges below, or a card loses its
 * place or its line.
 */
const NODE_TYPES = {
  account: TikTokAccountsNode,
  videos: TikTokVideosNode,
  settings: TikTokSettingsNode,
  post: TikTokPostNode,
  results: TikTokQueueNode,
}

const STEPS = placeSteps([
  { width: 360, steps: ['account'] },
  { width: 488, steps: ['videos'] },
  { width: 472, steps: ['settings', 'post'] },
  { width: 488, steps: ['results'] },
])

/** From the accounts over their videos and settings to the queue of all posts. */
export function TikTokWorkflowCanvas() {
  const { t } = useTranslation()
  const { actions, profiles, drafts, unassigned, blocker, busy } = useTikTokWork()
  const { rows, markReset } = useQueueRows()
  const hasNews = useNews(tiktokWork)
  const videos = Object.values(drafts).flatMap((draft) => draft.videos)
  // One kept video and nothing unassigned gives false, so a busy queue makes the results due; one
  // video that is not kept brings the user back to the videos.
  const hasNew = unassigned > 0 || videos.some(({ kept }) => !kept) // the rest was started once

  // Drafts and queue rows come from different hooks, so a reset has to reach both. It is offered
  // if either has something, and disabled while busy.
  function reset() {
    actions.resetDrafts()
    markReset()
  }

  return (
    <WorkflowResetContext
      value={videos.length > 0 || rows.length > 0 ? { disabled: busy, onReset: reset } : null}
    >
      <WorkflowCanvas
        label={t('tools.tiktokWorkflow.name')}
        nodes={STEPS}
        nodeTypes={NODE_TYPES}
        edges={[
          makeWorkflowEdge('account', 'videos', STEP_COLOR, profiles.length > 0),
          makeWorkflowEdge('videos', 'settings', STEP_COLOR, videos.length > 0),
          makeWorkflowEdge('settings', 'post', STEP_COLOR, blocker === null),
          makeWorkflowEdge('post', 'results', STEP_COLOR, rows.length > 0, busy),
        ]}
        due={viewOf(
          profiles.length === 0 ? 'account' : !hasNew && (busy || hasNews) ? 'results' : 'videos',
        )}
        signpost={<TikTokSignpost />}
      />
    </WorkflowResetContext>
  )
}
