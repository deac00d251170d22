import { ReactFlowProvider } from '@xyflow/react'
import { TopbarPortal, topbarInlineHostId } from '../../../kit/layout/TopbarPortal'
import { OpenFolderButton } from '../../../media/OpenFolderButton'
import { TutorialButton } from '../../../project/tutorial/Tutorial'
import { useVoiceBatch } from '../batch/useVoiceBatch'
import { useVoiceFlow } from '../form/useVoiceFlow'
import { VoiceCreditsLeft } from './VoiceCreditsLeft'
import { VoiceWorkflowCanvas } from './VoiceWorkflowCanvas'

/** From a text to its voice: one by one, or many for the sections of the videos. */
export function VoiceWorkflowPage() {
  const flow = useVoiceFlow()
  const batch = useVoiceBatch(flow)
  return (
    <>
      <TopbarPortal hostId={topbarInlineHostId}>
        <VoiceCreditsLeft balance={flow.balance} />
      </TopbarPortal>
      <TopbarPortal>
        <TutorialButton workflow="voice-workflow" />
        <OpenFolderButton path={flow.voiceOutputDir} />
      </TopbarPortal>
      <ReactFlowProvider>
        <VoiceWorkflowCanvas workflow={{ ...flow, batch }} />
      </ReactFlowProvider>
    </>
  )
}
