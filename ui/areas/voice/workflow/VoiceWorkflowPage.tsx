/*
 * Lays out the voice workflow between the top bar and the canvas. The voices are taken from the
 * project once, and that one flow supplies both the balance in the inline part of the top bar and
 * the canvas, so the two can't disagree. The canvas is wrapped in a ReactFlowProvider, which gives
 * everything below it the same React Flow store.
 */
import { ReactFlowProvider } from '@xyflow/react'
import { VOICES_DIR } from '../../../../common/projects'
import { joinHostPath } from '../../../client/ipcClient'
import { TopbarPortal, topbarInlineHostId } from '../../../kit/layout/TopbarPortal'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { useOpenProject } from '../../../project/activeProject'
import { TutorialButton } from '../../../project/tutorial/Tutorial'
import { useProjectVoices } from '../work/useProjectVoices'
import { VoiceCreditsLeft } from './VoiceCreditsLeft'
import { VoiceWorkflowCanvas } from './VoiceWorkflowCanvas'

/** From a text to its voice: one by one, or many for the sections of the videos. */
export function VoiceWorkflowPage() {
  const flow = useProjectVoices()
  return (
    <>
      <TopbarPortal hostId={topbarInlineHostId}>
        <VoiceCreditsLeft balance={flow.state.balance} />
      </TopbarPortal>
      <TopbarPortal>
        <TutorialButton workflow="voice-workflow" />
        <OpenFolderButton path={joinHostPath(useOpenProject().dir, VOICES_DIR)} />
      </TopbarPortal>
      <ReactFlowProvider>
        <VoiceWorkflowCanvas flow={flow} />
      </ReactFlowProvider>
    </>
  )
}
