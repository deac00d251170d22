/*
 * Reduces the status and download fields of a job to a single state, which then picks the colour,
 * the label and whether a spinner turns.
 */
import { useTranslation } from 'react-i18next'
import { Badge } from '../../../kit/controls/Badge'
import { Spinner } from '../../../kit/controls/Spinner'
import type { VoiceJob } from '../work/voiceJob'

/**
 * The keys also end the translation keys, as in "voice.jobs.saveFailed", so a new state needs a
 * text too.
 */
const LOOKS = {
  queued: 'secondary',
  processing: 'info',
  failed: 'error',
  expired: 'warning',
  saveFailed: 'warning',
  completed: 'success',
  downloaded: 'success',
} as const

/**
 * The order is the rule: download fields count only once the job is completed, and a saved file
 * outranks old download failures.
 */
function stateOf(job: VoiceJob): keyof typeof LOOKS {
  if (job.status !== 'completed') return job.status
  if (job.localPath) return 'downloaded'
  if (job.downloadExpired) return 'expired'
  return job.downloadFailed ? 'saveFailed' : 'completed'
}

/** How far a voice is, from waiting to lying on this computer. */
export function VoiceJobStatusBadge({ job }: { job: VoiceJob }) {
  const { t } = useTranslation()
  const state = stateOf(job)
  return (
    <Badge variant={LOOKS[state]}>
      {(state === 'queued' || state === 'processing') && <Spinner />}
      {t(`voice.jobs.${state}`)}
    </Badge>
  )
}
