/*
 * Checks the text RealVoices shows for each state of the voice model and each way of choosing a
 * voice, and that it shows nothing unless the credits say standIn. Each case goes through show(),
 * which sets the answer of the fake host and renders the component inside the sample store.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { expect, test } from 'vitest'
import type { PublicModelState } from '../../../../common/publicModels'
import { queryClient } from '../../../client/queryClient'
import { answers } from '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import { render } from '../../../testing/render'
import { SampleVoices, sampleStore } from '../gallery/SampleVoices'
import type { VoiceSettings } from '../work/voiceSettings'
import { DEFAULT_VOICE_SOURCE } from '../work/voiceSource'
import { RealVoices } from './RealVoices'

await i18n.changeLanguage('en')

const design: Partial<VoiceSettings> = { mode: 'design' }
const recording: Partial<VoiceSettings> = {
  mode: 'clone',
  cloneSource: { ...DEFAULT_VOICE_SOURCE, sourceType: 'upload' },
}

async function show(
  status: PublicModelState['status'],
  settings: Partial<VoiceSettings>,
  standIn?: boolean,
) {
  // The query client is shared by all cases, so a model state cached by one would otherwise be
  // shown in the next.
  queryClient.clear()
  // Has to be set before render, which may ask for it. The 145,000,000 bytes divided by 1,048,576
  // give 138.3, hence the 138 MB in the first case.
  answers['models:state'] = () => ({ status, bytes: status === 'missing' ? 145_000_000 : 0 })
  return render(
    <QueryClientProvider client={queryClient}>
      <SampleVoices store={sampleStore(settings)} answers={{ credits: { balance: 1, standIn } }}>
        <RealVoices />
      </SampleVoices>
    </QueryClientProvider>,
  )
}

test.each([
  ['missing', design, /Download real voices \(138 MB\).*marked as made with AI.*OpenRAIL-M/],
  ['unusable', design, /^These are stand-in voices/],
  ['ready', {}, /^Supertonic 3.*OpenRAIL-M\)$/],
  ['ready', design, /^The voiceover is only close to your description/],
  ['ready', recording, /^The app doesn't imitate the person/],
] as const)(
  'where the model is %s, the user is told what reads',
  async (status, settings, text) => {
    // Polled, because the model state arrives only after the first render.
    const shown = await show(status, settings, true)
    await expect.poll(() => shown.textContent).toMatch(text)
  },
)

test('a published service has its own voices, and nothing is offered', async () => {
  const shown = await show('missing', design)
  expect(shown.textContent).toBe('')
})
