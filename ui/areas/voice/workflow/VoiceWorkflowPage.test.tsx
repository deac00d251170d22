/*
 * Renders the voice workflow in the sample app and reads the results node as plain text, to check
 * what starting over hides and when it is barred. A job goes both to the fake service and to the
 * voice jobs recorded for project p1. The screen follows such changes only after a while, so
 * results are polled before anything is read directly.
 */
import { expect, test } from 'vitest'
import { areaRoutes } from '../../../app/routes'
import { hostState, serviceState } from '../../../gallery/fakeHost'
import { SampleApp } from '../../../gallery/SampleApp'
import { projects } from '../../../gallery/sampleData'
import { i18n } from '../../../i18n/i18n'
import { PROJECT_DIR } from '../../../testing/openTool'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { sampleJob } from '../gallery/SampleVoices'
import type { VoiceJob } from '../work/voiceJob'
import { addVoiceJobs, readVoiceJobs } from '../work/voiceJobs'

// The router loads them on demand, which may take longer than the tests wait.
await import('./VoiceWorkflowPage')
await import('../../../project/page/ProjectPage')

await i18n.changeLanguage('en')

/**
 * The id doubles as the text of the voice, which lets a test find the job in the results by its
 * id. The given fields come last and override the defaults.
 */
function addJob(id: string, fields: Partial<VoiceJob>) {
  const now = new Date().toISOString()
  const job = sampleJob(id, { text: id, createdAt: now, updatedAt: now, ...fields })
  serviceState.voiceJobs = [...serviceState.voiceJobs, job]
  addVoiceJobs('p1', [job])
}

const results = () =>
  document.querySelector('.react-flow__node[data-id=results] [role=group]')?.textContent

const startOver = () =>
  [...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'New')

test('starting over hides the earlier voices, and has to wait for one that is being made', async () => {
  const localPath = `${PROJECT_DIR}/voices/earlier.wav`
  hostState.files.set(localPath, { url: '', size: 0 })
  addJob('Earlier', { localPath })
  const path = '/projects/p1/voice-workflow'
  await render(<SampleApp path={path} screens={areaRoutes} user={null} projects={projects} />)
  await expect.poll(results).toContain('Earlier')
  await press('New')
  await press('Start over')
  await expect.poll(results).toContain('Generated voiceovers will show up here.')
  // The earlier job is only hidden from the results: its record stays.
  expect(readVoiceJobs('p1')).toHaveLength(1)

  // One second ahead, so that both jobs are surely newer than the press on "Start over".
  const createdAt = new Date(Date.now() + 1000).toISOString()
  addJob('Later', { status: 'processing', createdAt })
  addJob('Failed', { status: 'failed', createdAt })
  // Two jobs were added, but the failed one is not counted.
  await expect.poll(results).toContain('Generated voices (1)')
  expect(results()).toContain('Later')
  expect(startOver()?.disabled).toBe(true)
})
