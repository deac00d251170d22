import type { TFunction } from 'i18next'
import type { SnapshotFrom } from 'xstate'
import type { VoiceJob } from '../work/voiceJobs'
import type { voiceMachine } from '../work/voiceMachine'

type VoiceState = SnapshotFrom<typeof voiceMachine>

/** What is being done for a voice; `job` is that of the machine. */
export function voicePhaseLabel(state: VoiceState, job: VoiceJob | undefined, t: TFunction) {
  if (state.matches({ sending: 'uploadingRef' })) return t('voice.status.uploading')
  if (state.matches('sending')) return t('voice.status.submitting')
  const position = job?.status === 'queued' ? job.queuePosition : undefined
  return position === undefined
    ? t('voice.status.processing')
    : t('voice.queuePosition', { position })
}

/** Why there is no voice; null when nothing went wrong. */
export function voiceErrorText(state: VoiceState, job: VoiceJob | undefined, t: TFunction) {
  if (!state.hasTag('failed')) return null
  if (state.matches('polling')) return t('voice.errors.pollTimeout')
  const { problem } = state.context
  return problem ? t(problem) : job?.errorMessage || t('voice.errors.generationFailed')
}

/** Names a voice where its text is not shown. */
export function voiceJobLabel({ kind, charCount }: VoiceJob, t: TFunction): string {
  const label = kind === 'clone' ? t('voice.jobs.cloneLabel') : t('voice.jobs.designLabel')
  return `${label} · ${t('voice.jobs.charCount', { count: charCount })}`
}
