/*
 * Renders the batch controls inside sample voice state and checks what the user sees: which boxes
 * are locked, where the focus goes, and whether the introduction opens. The expected strings are
 * English labels, so the language is set once before the tests run.
 */
import { expect, test } from 'vitest'
import { i18n } from '../../../i18n/i18n'
import { markCanvasGuideSeen } from '../../../kit/canvas/canvasGuideSeen'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { SampleVoices, sampleBatch, sampleJob } from '../gallery/SampleVoices'
import { VoiceBatchIntroDialog } from './VoiceBatchIntroDialog'
import { VoiceBatchTextPanel } from './VoiceBatchTextPanel'

await i18n.changeLanguage('en')

const nameOf = (element: Element | null) => element?.getAttribute('aria-label')

test('what is being made can be neither changed nor removed, and what is being saved not paid again', async () => {
  // The texts pair up with the jobs by position. The third differs from its job's text, so that
  // queued job no longer counts for the box and the box stays open.
  const texts = ['waiting', 'made', 'changed since', 'failed', 'not saved']
  const jobs = [
    sampleJob('0', { text: 'waiting', status: 'queued' }),
    sampleJob('1', { text: 'made', localPath: '/voices/1.wav' }),
    sampleJob('2', { text: 'as it was', status: 'queued' }),
    sampleJob('3', { text: 'failed', status: 'failed' }),
    sampleJob('4', { text: 'not saved', downloadUrl: 'https://store/4', downloadFailed: true }),
  ]
  await render(
    <SampleVoices state={{ batch: sampleBatch(texts), jobs }}>
      <VoiceBatchTextPanel />
    </SampleVoices>,
  )
  // The last element of a row holds its status, so its text joins the label with that of a button,
  // as in 'SavedRedo'.
  const shown = Array.from(document.querySelectorAll('textarea'), (box) => {
    const row = box.closest('li')
    const remove = row?.querySelector<HTMLButtonElement>('[title="Remove box"]')
    return [nameOf(box), box.disabled, remove?.disabled, row?.lastElementChild?.textContent]
  })
  // A price is the length of the text: 'changed since' has 13 characters and 'failed' has 6. 'not
  // saved' shows no price, because its voice is made already.
  expect(shown).toEqual([
    ['Intro 1', true, true, 'Waiting'],
    ['Intro 2', false, false, 'SavedRedo'],
    ['Body 1', false, false, '13 credits'],
    ['Outro 1', false, false, 'Failed6 credits'],
    ['Outro 2', false, false, 'Not saved yet'],
  ])
})

test('a new box can be written in at once', async () => {
  await render(
    <SampleVoices>
      <VoiceBatchTextPanel />
    </SampleVoices>,
  )
  await press('Add box')
  expect(nameOf(document.activeElement)).toBe('Intro 2')
})

test('who makes many voices already is not introduced to them, now or later', async () => {
  // Has to come before the render, as the dialog decides from this mark whether to open.
  markCanvasGuideSeen()
  await render(
    <SampleVoices state={{ batch: sampleBatch([]) }}>
      <VoiceBatchIntroDialog onTry={() => {}} />
    </SampleVoices>,
  )
  expect(document.querySelector('[role=dialog]')).toBeNull()
  expect(localStorage.getItem('quorvane:voice-batch-intro-seen')).toBe('1')
})
