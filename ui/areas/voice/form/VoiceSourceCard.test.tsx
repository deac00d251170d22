import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { type ComponentProps, useState } from 'react'
import { expect, test, vi } from 'vitest'
import type { UserVoice } from '../../../../common/voice'
import { i18n } from '../../../i18n/i18n'
import { press } from '../../../testing/press'
import { render } from '../../../testing/render'
import { signIn } from '../../../testing/signIn'
import type { RefClipState } from '../work/recording/referenceClip'
import { EMPTY_DESIGN_SOURCE } from '../work/voiceDesign'
import { DEFAULT_VOICE_SOURCE, type VoiceSource } from '../work/voiceSource'
import { VoiceSourceCard } from './VoiceSourceCard'

await i18n.changeLanguage('en')

const lan: UserVoice = {
  ...{ id: 'v1', name: 'Lan', refText: 'Xin chào', durationSeconds: 9.6, createdAt: '' },
  ...{ refAudioKey: 'key', previewUrl: '/lan.wav', sizeBytes: 1 },
}
const refClip: RefClipState = {
  ...{ language: 'vi', analyzing: false, modelProgress: null, knowsWords: true },
  onLanguageChange() {},
}

type CardProps = ComponentProps<typeof VoiceSourceCard>

const nothing = { design: EMPTY_DESIGN_SOURCE, clone: DEFAULT_VOICE_SOURCE }

/** The card as a form holds it. */
function Form({ chosen, ...props }: Partial<CardProps> & { chosen: typeof nothing }) {
  const [design, setDesign] = useState(chosen.design)
  const [clone, setClone] = useState(chosen.clone)
  Object.assign(chosen, { design, clone })
  return (
    <VoiceSourceCard
      {...{ genMode: 'design', disabled: false, userVoices: [lan], probe: null, refClip }}
      {...{ uploadConfirmed: false, onGenModeChange() {}, onPickAudio() {} }}
      {...{ onUploadConfirmedChange() {}, onRenameUserVoice() {}, onRemoveUserVoice() {} }}
      {...props}
      designSource={design}
      cloneSource={clone}
      onDesignChange={setDesign}
      onCloneChange={setClone}
    />
  )
}

/** Answers also what the user has chosen so far. */
async function showCard({
  clone,
  ...props
}: Partial<CardProps> & { clone?: Partial<VoiceSource> }) {
  const chosen = { ...nothing, clone: { ...DEFAULT_VOICE_SOURCE, ...clone } }
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } })
  const card = await render(
    <QueryClientProvider client={client}>
      <Form {...props} chosen={chosen} />
    </QueryClientProvider>,
  )
  return { card, chosen }
}

test('an attribute is chosen, replaced, and taken back by another press', async () => {
  const { chosen } = await showCard({ genMode: 'design' })
  await press('Female')
  await press('Elderly (over 55)')
  await press('Child (under 12)')
  expect(chosen.design).toEqual({ gender: 'female', age: 'child', pitch: '' })
  await press('Female')
  expect(chosen.design).toEqual({ gender: '', age: 'child', pitch: '' })
})

test('sample voices that did not come can be asked for again, and one replaces any earlier choice', async () => {
  const { answerNext } = await signIn()
  answerNext('/server/voice/templates', () => new Response(null, { status: 500 }))
  const { card, chosen } = await showCard({
    genMode: 'template',
    clone: { refAudioKey: 'old', refText: 'old' },
  })
  await expect.poll(() => card.textContent).toContain('Could not load sample voices')
  const templates = [{ id: 't1', name: 'Minh', previewUrl: '/minh.wav' }]
  answerNext('/server/voice/templates', () => Response.json({ templates }))
  await press('Try again')
  await press('Minh')
  expect(chosen.clone).toEqual({
    ...DEFAULT_VOICE_SOURCE,
    ...{ templateId: 't1', templateName: 'Minh' },
  })
})

test('a saved voice is deleted only when the user agrees', async () => {
  const onRemoveUserVoice = vi.fn()
  await showCard({ genMode: 'mine', onRemoveUserVoice })
  await press('Remove voice: Lan')
  await press('Cancel')
  await press('Remove voice: Lan')
  expect(onRemoveUserVoice).not.toHaveBeenCalled()
  await press('Remove voice')
  expect(onRemoveUserVoice).toHaveBeenCalledExactlyOnceWith(lan)
})

test('the user is told to write the text where the model knows no words', async () => {
  const { card } = await showCard({
    genMode: 'mine',
    clone: { sourceType: 'upload' },
    probe: { status: 'ok', info: { path: '/1.ref.wav', sizeBytes: 1, durationSeconds: 9 } },
    refClip: { ...refClip, knowsWords: false },
  })
  expect(card.textContent).toContain("The speech model isn't on this computer")
  expect(card.textContent).not.toContain("It's filled in")
})
