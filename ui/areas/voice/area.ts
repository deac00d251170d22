import { lazyRouteComponent } from '@tanstack/react-router'
import { AudioLines, Mic } from 'lucide-react'
import type { Area } from '../../project/area'
import { tool, workflow } from '../../project/tools'
import { hasActiveVoiceJobsAnywhere } from './work/voiceJobs'
import { voiceWork } from './work/voiceWork'

/** Voice-overs out of written texts. */
export const voice: Area = {
  screens: {},
  tools: [
    tool('voice-generator', 'voiceGenerator', {
      icon: Mic,
      screen: lazyRouteComponent(() => import('./older/VoiceGeneratorPage'), 'VoiceGeneratorPage'),
      receive: null,
    }),
    workflow('voice-workflow', 'voiceWorkflow', {
      icon: AudioLines,
      steps: ['voiceWorkflow.step1', 'voiceWorkflow.step2', 'voiceWorkflow.step3'],
      screen: lazyRouteComponent(() => import('./workflow/VoiceWorkflowPage'), 'VoiceWorkflowPage'),
      receive: null,
    }),
  ],
  work: voiceWork,
  outputs: null,
  isBusyElsewhere: hasActiveVoiceJobsAnywhere,
}
