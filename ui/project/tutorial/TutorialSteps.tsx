import { useTranslation } from 'react-i18next'
import type { Language } from '../../i18n/i18n'

const STEPS = {
  'video-workflow': ['workflow.step1', 'workflow.step2', 'workflow.step3'],
  'scene-workflow': ['sceneWorkflow.step1', 'sceneWorkflow.step2', 'sceneWorkflow.step3'],
  'title-workflow': ['titleWorkflow.step1', 'titleWorkflow.step2', 'titleWorkflow.step3'],
  'voice-workflow': ['voiceWorkflow.step1', 'voiceWorkflow.step2', 'voiceWorkflow.step3'],
  'tiktok-workflow': [
    'tiktokWorkflow.step1',
    'tiktokWorkflow.step2',
    'tiktokWorkflow.step3',
    'tiktokWorkflow.step4',
  ],
} as const

/** The steps of a workflow to read; of the video workflow, where most people begin, for any other. */
export function TutorialSteps({ workflow, language }: { workflow: string; language: Language }) {
  const { i18n } = useTranslation()
  const t = i18n.getFixedT(language)
  const steps = STEPS[workflow as keyof typeof STEPS] ?? STEPS['video-workflow']
  return (
    <ol lang={language} className="grid grid-cols-[repeat(auto-fit,minmax(220px,1fr))] gap-3">
      {steps.map((step) => (
        <li key={step} className="grid content-start gap-1.5 rounded-xl border bg-card p-4">
          <span className="font-semibold">{t(step)}</span>
          <span className="text-muted-foreground text-sm">{t(`${step}Desc`)}</span>
        </li>
      ))}
    </ol>
  )
}
