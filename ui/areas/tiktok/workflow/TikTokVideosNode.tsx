/*
 * Frames the step with the videos: the account chips stand on top of the card, and the buttons to
 * reset and to add sit in the frame's actions. The chosen account ties them together, as it sets
 * the label, the count and where added videos go.
 */
import { useTranslation } from 'react-i18next'
import { ColoredSourceHandle, TargetHandle } from '../../../kit/canvas/handles'
import { CANVAS_COLUMN } from '../../../kit/canvas/markers'
import { NodeFrame } from '../../../kit/canvas/nodeParts'
import { WorkflowResetButton } from '../../../kit/canvas/WorkflowResetButton'
import { useStepTexts } from '../../../project/useStepTexts'
import { AddTikTokVideos } from './AddTikTokVideos'
import { TikTokProfileChips } from './TikTokProfileChips'
import { TikTokVideoCard, useAddVideos } from './TikTokVideoCard'
import { useActiveDraft } from './useActiveDraft'

/** The videos that each account is to post. */
export function TikTokVideosNode() {
  const { t } = useTranslation()
  const { videos, labelWith } = useActiveDraft()
  // Called once here and shared by the add button and the card, so both see the same Drive import
  // and are closed together when there is no account.
  const adding = useAddVideos()
  return (
    <NodeFrame
      label={`${labelWith(t('tiktokWorkflow.tabVideos'))} (${videos.length})`}
      step={useStepTexts('tiktokWorkflow.step2')}
      actions={
        <>
          <WorkflowResetButton />
          <AddTikTokVideos {...adding} />
        </>
      }
    >
      <TargetHandle position="left" />
      <TikTokVideoCard adding={adding} className={CANVAS_COLUMN}>
        <TikTokProfileChips className="border-b p-3" />
      </TikTokVideoCard>
      <ColoredSourceHandle position="right" />
    </NodeFrame>
  )
}
