/*
 * Checks which lines the generate panel shows in each state of a batch. A case overrides parts of
 * a usual state, the panel is rendered inside sample voices, and its paragraphs, cost rows and
 * buttons are read in document order and compared as plain text. The comparison is exact, so a
 * line too many fails as well as a missing one.
 */
import { expect, test } from 'vitest'
import { i18n } from '../../../i18n/i18n'
import { render } from '../../../testing/render'
import { SampleVoices, sampleBatch } from '../gallery/SampleVoices'
import type { VoiceBatchSummary } from '../work/voiceBatch'
import type { VoiceState } from '../work/voiceState'
import { VoiceBatchGeneratePanel } from './VoiceBatchGeneratePanel'

// The expected lines are English, so the language has to be set before the first render.
await i18n.changeLanguage('en')

const item = { section: 'body', boxId: '1', text: '' } as const
/**
 * The two counts have to agree: the panel looks at the length of pending to show the cost, while
 * the cost adds up the sections, 1 + 2 + 0 = 3.
 */
const pending = {
  pending: [item, item, item],
  pendingBySection: { open: 1, body: 2, end: 0 },
  credits: 120,
}
/**
 * The number spent has four digits so that the grouping shows, as 1,234.
 */
const made = { started: 4, done: 4, spent: 1234 }

/**
 * What a case leaves out keeps its usual value. Changes to the batch belong in batch, since a
 * batch inside state would replace the whole sample.
 */
interface Case {
  summary?: Partial<VoiceBatchSummary>
  state?: Partial<VoiceState>
  batch?: Partial<VoiceState['batch']>
  lines: string[]
}

// The usual balance of 5000 less 120 leaves the 4,880 of the first pending case. The cases with a
// balance of 1e9 expect no credits at all, and the one that is submitting expects its error to
// stay hidden. With saving 1 and saveFailed 1 no voice is still on its way, so the progress line
// already says that they are created.
test.each<Case>([
  { lines: ['Generate', 'Enter a script in Step 2.'] },
  {
    state: { sourceProblem: 'voiceBatch.needVoice' },
    lines: ['Generate', 'Choose a voice in Step 1.'],
  },
  {
    state: { isBusy: true, sourceProblem: 'voiceBatch.needVoice' },
    lines: ['Generate', 'Another voice is being generated - please wait'],
  },
  {
    summary: pending,
    lines: [
      'Will create 3 voices (Intro 1 · Body 2)',
      'Will use 120 credits',
      'You have 5,000 credits',
      'Left afterwards 4,880 credits',
      'Create 3 voices · 120 credits',
    ],
  },
  {
    summary: pending,
    state: { balance: 100 },
    batch: { missing: 20, errorKey: 'voice.insufficientCredits' },
    lines: [
      'Will create 3 voices (Intro 1 · Body 2)',
      'Will use 120 credits',
      'You have 100 credits',
      'Short by 20 credits',
      'Create 3 voices · 120 credits',
      'Not enough credits',
    ],
  },
  {
    summary: pending,
    state: { balance: 1e9 },
    batch: { submitting: true, errorKey: 'voice.insufficientCredits' },
    lines: ['Will create 3 voices (Intro 1 · Body 2)', 'Submitting request...', 'Cancel'],
  },
  { summary: { ...made, done: 1, running: 3 }, lines: ['Creating 1/4 voices', 'Generate'] },
  { summary: { ...made, saving: 3 }, lines: ['Saving 3 voices to this computer', 'Generate'] },
  {
    summary: { ...made, saving: 1, saveFailed: 1, expired: 2 },
    lines: [
      'Created 4/4 voices · used 1,234 credits',
      '1 voice could not be saved yet. Retrying.',
      '2 voices can no longer be downloaded. Press Redo on those boxes.',
      'Generate',
    ],
  },
  { summary: made, lines: ['Created 4/4 voices · used 1,234 credits', 'Redo all'] },
  {
    summary: { ...pending, redone: 1 },
    state: { balance: 1e9 },
    lines: ['Will create 3 voices (Intro 1 · Body 2)', 'Create 3 voices', 'Cancel'],
  },
  {
    summary: { ...pending, ...made, failed: 1 },
    state: { balance: 1e9 },
    lines: [
      'Created 4/4 voices',
      '1 voice failed.',
      'Will create 3 voices (Intro 1 · Body 2)',
      'Create 3 voices',
    ],
  },
])('it says $lines', async ({ summary, batch, state, lines }) => {
  // The case's state is spread last and so wins over the usual one.
  const usual = { sourceProblem: null, balance: 5000, batch: sampleBatch([], summary, batch) }
  const panel = await render(
    <SampleVoices state={{ ...usual, ...state }}>
      <VoiceBatchGeneratePanel />
    </SampleVoices>,
  )
  // A cost row is a div with a label and a value, whose texts are joined by a space: "Will use"
  // and "120 credits" become one line. Paragraphs and buttons give their text as it is.
  const shown = Array.from(panel.querySelectorAll('p, dl > div, button'), (line) =>
    Array.from(line.matches('div') ? line.children : [line], (part) => part.textContent).join(' '),
  )
  expect(shown).toEqual(lines)
})
