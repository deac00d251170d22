/*
 * Checks which label the badge shows for each state of a job, including which state wins when
 * several apply.
 */
import { expect, test } from 'vitest'
import { i18n } from '../../../i18n/i18n'
import { render } from '../../../testing/render'
import type { VoiceJob } from '../work/voiceJob'
import { VoiceJobStatusBadge } from './VoiceJobStatusBadge'

await i18n.changeLanguage('en')

const job: VoiceJob = {
  id: '1',
  kind: 'clone',
  status: 'completed',
  charCount: 1,
  createdAt: '',
  updatedAt: '',
}

// Each case is laid over the completed job above. The last three share downloadFailed: an expired
// link outranks it, and so does a localPath, which gives "Saved".
test.each<[Partial<VoiceJob>, string]>([
  [{ status: 'queued' }, 'Waiting'],
  [{ status: 'processing' }, 'Processing'],
  [{ status: 'failed' }, 'Failed'],
  [{}, 'Done'],
  [{ downloadFailed: true }, 'Not saved yet'],
  [{ downloadFailed: true, downloadExpired: true }, 'Download link expired'],
  [{ downloadFailed: true, localPath: '/1.wav' }, 'Saved'],
])('a job with %o is "%s"', async (state, text) => {
  const badge = await render(<VoiceJobStatusBadge job={{ ...job, ...state }} />)
  expect(badge.textContent).toBe(text)
})
