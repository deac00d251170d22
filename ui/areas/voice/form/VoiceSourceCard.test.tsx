/*
 * Exercises the whole voice card by pressing its buttons, then reads the settings and the
 * recording from the store or the calls made to mocked actions. Each test has its own store and
 * renders through `showCard`, passing mocks only for the actions it watches.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { expect, test, vi } from 'vitest'
import type { UserVoice } from '../../../../common/voice'
import { inBackground } from '../../../client/logging'
import { answers } from '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import { fetchPublicModel } from '../../../media/publicModels'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { signIn } from '../../../testing/signIn'
import { SampleVoices, sampleStore } from '../gallery/SampleVoices'
import type { VoiceActions } from '../work/voiceActions'
import { DEFAULT_VOICE_SOURCE, type VoiceSource } from '../work/voiceSource'
import type { VoiceAnswers } from '../work/voiceState'
import type { VoiceStore } from '../work/voiceStore'
import { VoiceSourceCard } from './VoiceSourceCard'

// Buttons and messages are looked up by their English text, so the language has to be set before
// anything is rendered.
await i18n.changeLanguage('en')

const lan: UserVoice = {
  id: 'v1',
  name: 'Lan',
  refText: 'Xin chào',
  durationSeconds: 9.6,
  createdAt: '',
  refAudioKey: 'key',
  previewUrl: '/lan.wav',
  sizeBytes: 1,
}
/**
 * Starts from the defaults, so a match against the result also demands that the fields not named
 * are back at their defaults.
 */
const cloning = (source: Partial<VoiceSource>) => ({
  cloneSource: { ...DEFAULT_VOICE_SOURCE, ...source },
})

/** Answers also what the user has chosen so far. */
async function showCard(
  store: VoiceStore,
  answers: VoiceAnswers = {},
  actions: Partial<VoiceActions> = {},
) {
  // A new client for each card keeps answers from passing between tests, and without retries a
  // failed request shows its error at once.
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } })
  const card = await render(
    <QueryClientProvider client={client}>
      <SampleVoices store={store} answers={answers} actions={actions}>
        <VoiceSourceCard />
      </SampleVoices>
    </QueryClientProvider>,
  )
  // `chosen` is the getter itself, so each call reads the settings as they are by then.
  return { card, chosen: store.settings.get }
}

test('an attribute is chosen, replaced, and taken back by another press', async () => {
  const { chosen } = await showCard(sampleStore({ mode: 'design' }))
  await press('Female')
  await press('Elderly (over 55)')
  await press('Child (under 12)')
  // The second age took the place of the first, and the gender was left alone.
  expect(chosen().design).toEqual({ gender: 'female', age: 'child', pitch: '' })
  await press('Female')
  expect(chosen().design).toEqual({ gender: '', age: 'child', pitch: '' })
})

test('sample voices that did not come can be asked for again, and one replaces any earlier choice', async () => {
  const { answerNext } = await signIn()
  // Has to be set before the card is rendered, as the card asks for the voices right away.
  answerNext('/server/voice/templates', () => new Response(null, { status: 500 }))
  const earlier = cloning({ refAudioKey: 'old', refText: 'old' })
  const { card, chosen } = await showCard(sampleStore(earlier))
  await expect.poll(() => card.textContent).toContain('Could not load sample voices')
  const templates = [{ id: 't1', name: 'Minh', previewUrl: '/minh.wav' }]
  answerNext('/server/voice/templates', () => Response.json({ templates }))
  await press('Try again')
  await press('Minh')
  // The old key and words must be gone, since the expected source has defaults in their place.
  expect(chosen()).toMatchObject(cloning({ templateId: 't1', templateName: 'Minh' }))
})

test('a saved voice is deleted only when the user agrees', async () => {
  const handleRemoveVoice = vi.fn()
  const store = sampleStore(cloning({ sourceType: 'user' }))
  await showCard(store, { voices: [lan] }, { handleRemoveVoice })
  await press('Remove voice: Lan')
  await press('Cancel')
  // Cancelling closed the question, so it has to be opened again.
  await press('Remove voice: Lan')
  expect(handleRemoveVoice).not.toHaveBeenCalled()
  // The bare label belongs to the button in the dialog; the one on the card also carries the name
  // of the voice.
  await press('Remove voice')
  expect(handleRemoveVoice).toHaveBeenCalledExactlyOnceWith(lan)
})

test('who goes back to the list has the recording and its words again', async () => {
  const info = { path: '/1.ref.wav', sizeBytes: 1, durationSeconds: 9 }
  const source = { sourceType: 'upload', refAudioPath: '/1.ref.wav', refText: 'Xin chào' } as const
  const picked = { path: '/me.m4a', isConfirmed: true, probe: { status: 'ok', info } } as const
  const store = sampleStore(cloning(source), picked)
  const { card, chosen } = await showCard(store)
  await press('Back to list')
  await press('From a sample voice')
  // Both are really cleared here, so the checks below prove that they were brought back and not
  // merely left in place.
  expect([chosen().cloneSource, store.recording.get()]).toEqual([DEFAULT_VOICE_SOURCE, null])
  await press('From your own voice')
  // The tile is found by its title and hint run together.
  await press(`Add voice${i18n.t('voice.clone.addVoiceHint')}`)
  expect(card.querySelector('textarea')?.value).toBe('Xin chào')
  expect(chosen()).toMatchObject(cloning(source))
  expect(store.recording.get()).toMatchObject(picked)
})

test.each([
  ['here', false],
  ['on another screen', true],
])(
  'the words are filled in once speech recognition has come that was asked for %s',
  async (_, isElsewhere) => {
    // The test settles this promise by hand, so it can look at the card while the model is still
    // on its way.
    let arrive = () => {}
    const arrival = new Promise<void>((resolve) => {
      arrive = resolve
    })
    answers['models:fetch'] = () => arrival
    // Starts the fetch before the card exists, so the card has to notice the arrival without its
    // own button being pressed.
    if (isElsewhere) inBackground(fetchPublicModel('speechVi'))
    const info = { path: '/1.ref.wav', sizeBytes: 1, durationSeconds: 9 }
    const store = sampleStore(cloning({ sourceType: 'upload' }), { probe: { status: 'ok', info } })
    const handleListenAgain = vi.fn()
    const { card } = await showCard(store, { knowsWords: false }, { handleListenAgain })
    expect(card.textContent).not.toContain("It's filled in")
    if (!isElsewhere) await press('Have the words filled in (74 MB)')
    // Asking for the model is not enough; listening must wait until it has arrived.
    expect(handleListenAgain).not.toHaveBeenCalled()
    arrive()
    await expect.poll(() => handleListenAgain).toHaveBeenCalledOnce()
  },
)
