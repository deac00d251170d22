import type { TFunction } from 'i18next'
import { distinctNames } from '../../../kit/distinctNames'
import { firstWords } from '../../../kit/format'
import type { VoiceJob } from '../work/voiceJob'
import type { VoiceState } from '../work/voiceState'

type Named = Pick<VoiceJob, 'kind' | 'text' | 'charCount'>
type Making = Pick<VoiceState, 'making' | 'job'>

/** What is being done for the last voice. */
export function voicePhaseLabel({ making, job }: Making, t: TFunction) {
  if (making.matches({ sending: 'uploadingRef' })) return t('voice.status.uploading')
  if (making.matches('sending')) return t('voice.status.submitting')
  const position = job?.status === 'queued' ? job.queuePosition : undefined
  return position === undefined
    ? t('voice.status.processing')
    : t('voice.queuePosition', { position })
}

/** Why there is no voice; null when nothing went wrong. */
export function voiceErrorText({ making, job }: Making, t: TFunction) {
  if (!making.hasTag('failed')) return null
  if (making.matches('polling')) return t('voice.errors.pollTimeout')
  const { problem } = making.context
  return problem ? t(problem) : job?.errorMessage || t('voice.errors.generationFailed')
}

/** Tell the voices of a list apart to who hears of them: several may read the same text. */
export const voiceJobNames = (jobs: Named[], t: TFunction): string[] =>
  distinctNames(jobs.map((job) => (job.text ? firstWords(job.text) : voiceJobLabel(job, t))))

/** Names a voice where its text is not shown. */
export function voiceJobLabel({ kind, charCount }: Named, t: TFunction): string {
  const label = kind === 'clone' ? t('voice.jobs.cloneLabel') : t('voice.jobs.designLabel')
  return `${label} · ${t('voice.jobs.charCount', { count: charCount })}`
}
