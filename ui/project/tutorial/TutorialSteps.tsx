/*
 * Renders a workflow's steps as a list of cards to read, each with its name and description, in
 * the language the caller passes and not the one the application is in.
 */
import { useTranslation } from 'react-i18next'
import type { Language } from '../../i18n/i18n'
import { useProjectTools } from '../area'

/** The steps of a workflow to read; of the video workflow, where most people begin, for any other. */
export function TutorialSteps({ workflow, language }: { workflow: string; language: Language }) {
  const { i18n } = useTranslation()
  // The `t` of `useTranslation` would follow the application's language.
  const t = i18n.getFixedT(language)
  const workflows = useProjectTools().filter(({ steps }) => steps.length > 0)
  const find = (wanted: string) => workflows.find(({ id }) => id === wanted)
  // "general", for one, matches no tool and gets the video workflow's steps. Without that one too,
  // the list is empty.
  const { steps = [] } = find(workflow) ?? find('video-workflow') ?? {}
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
