/*
 * Offers the next tools one voice file, or the panel for many in a batch.
 */
import { NextStepNode } from '../../../project/nextStep/NextStepNode'
import { VoiceBatchNextPanel } from '../batch/VoiceBatchNextPanel'
import { useVoiceFlow } from '../work/voiceFlow'

/** Hands the voices on to the videos. */
export function VoiceNextNode() {
  const { batch, resultJob, jobs } = useVoiceFlow().state
  if (batch.active) return <VoiceBatchNextPanel />
  // Falls back to the first listed job with a file.
  const latest = resultJob?.localPath ?? jobs.find(({ localPath }) => localPath)?.localPath
  return <NextStepNode paths={latest ? [latest] : []} unit="voice" workflow="voice-workflow" />
}
