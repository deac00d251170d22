/*
 * Labels a voice with an icon and a text for its kind, followed by a badge if it belongs to a
 * section.
 */
import { Brush, Mic } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Badge } from '../../../kit/controls/Badge'
import type { VoiceJob } from '../work/voiceJob'

/** How a voice was made, and the section that it is for. */
export function VoiceJobKind({ job }: { job: VoiceJob }) {
  const { t } = useTranslation()
  // Both icon and label hang on this one test, so any kind other than "clone" is shown as a
  // design.
  const isClone = job.kind === 'clone'
  const Icon = isClone ? Mic : Brush
  return (
    <span className="flex items-center gap-1.5 font-medium text-sm">
      <Icon aria-hidden className="size-4" />
      {t(isClone ? 'voice.jobs.cloneLabel' : 'voice.jobs.designLabel')}
      {job.section && <Badge variant="secondary">{t(`sections.${job.section}.label`)}</Badge>}
    </span>
  )
}
