/*
 * Drives the hook behind the voice screen against a stubbed host and a stubbed service, from
 * filling in the form to the finished job. Settings, recording and jobs belong to work started for
 * a project, while the hook is mounted on a screen that can be taken away; several tests rest on
 * that difference. Answers of the service are queued before the action that asks for them. State
 * is polled where it follows from a request, and read directly where an action alone decides it.
 */
import { createAtom, useAtom } from '@xstate/store-react'
import { act, type ReactNode } from 'react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { queryClient } from '../../../client/queryClient'
import { i18n } from '../../../i18n/i18n'
import { keepWorking, startWork } from '../../../project/work'
import { renderHook } from '../../../testing/render'
import { signIn } from '../../../testing/signIn'
import { stubVoiceHost } from '../../../testing/voiceHost'
import { voicePhaseLabel } from '../form/voiceTexts'
import { useProjectVoices } from './useProjectVoices'
import { EMPTY_DESIGN_SOURCE } from './voiceDesign'
import { readVoiceJobs, upsertVoiceJob } from './voiceJobs'
import { genModeOf, voiceSettings } from './voiceSettings'
import { DEFAULT_VOICE_SOURCE, type VoiceSource } from './voiceSource'
import type { VoiceStore } from './voiceStore'
import { voiceWork } from './voiceWork'

// A test below compares a label with its English text.
await i18n.changeLanguage('en')

let host: ReturnType<typeof stubVoiceHost>
let service: Awaited<ReturnType<typeof signIn>>
let project: { id: string; dir: string }

/**
 * vi.mock is moved above the other statements, so a plain constant would not be there yet when the
 * factory needs it.
 */
const { keepRecording } = vi.hoisted(() => ({ keepRecording: vi.fn() }))
vi.mock('./recording/keepVoice', () => ({ keepRecording }))
/** Its clip is ready at once. */
vi.mock('./recording/pickRecording', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  // Stands in for the probing and cutting of a real recording. The text is a single space: it
  // counts as blank, so the recording can be used unconfirmed and no refText is sent with it.
  pickRecording({ recording, choose }: VoiceStore, path: string) {
    choose({ sourceType: 'upload', refAudioPath: path, refText: ' ' })
    const info = { path, sizeBytes: 1, durationSeconds: 9 }
    const picked = { id: path, path, modelShare: 1, isConfirmed: false }
    recording.set({ ...picked, probe: { status: 'ok', info }, filledIn: { path, text: '' } })
  },
}))

const kept = { name: 'Lan', createdAt: '', durationSeconds: 9, sizeBytes: 1 }

beforeEach(async () => {
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  localStorage.clear()
  queryClient.clear()
  keepRecording.mockClear()
  // The atom is shared by the whole module, and a test may have left it at false.
  isOnScreen.set(true)
  project = { id: crypto.randomUUID(), dir: '/shop' }
  host = stubVoiceHost()
  // The one recording that exists; "/gone.wav" is deliberately not added.
  host.files.add('/a.wav')
  service = await signIn({
    voiceCredits: 8,
    voiceLibrary: [{ ...kept, id: 'u1', refAudioKey: 'k1', refText: ' à ' }],
  })
})

/**
 * At false the children are unmounted, as when the user leaves the screen, while the work goes on.
 */
const isOnScreen = createAtom(true)
const Screen = ({ children }: { children: ReactNode }) => useAtom(isOnScreen) && children

/**
 * The work is started before the hook is rendered and outlives the screen; it ends with the test.
 * `state` is a function so that each call reads the latest render.
 */
async function open() {
  onTestFinished(keepWorking(await startWork([voiceWork], project), () => {}))
  const flow = await renderHook(useProjectVoices, Screen)
  return { state: () => flow.current.state, actions: flow.current.actions }
}

/** Answers what the service is sent next. */
const sentTo = (path: string, jobId: string) =>
  new Promise((resolve) =>
    service.answerNext(`/server/voice/${path}`, async (request) => {
      // The body is handed over before the answer goes out, so a test can look at it without
      // waiting for the job.
      resolve(await request.json())
      return Response.json({ jobId })
    }),
  )

/**
 * The key given here is what the request for a cloned voice has to carry as refAudioKey.
 */
const takeUpload = () =>
  service.answerNext('/server/voice/uploads/presign', () =>
    Response.json({ key: 'uploaded', uploadUrl: 'https://files.example.com/a' }),
  )

test('a designed voice is asked for as it was filled in', async () => {
  const { state, actions } = await open()
  await act(async () => {
    actions.handleGenModeChange('design')
    const design = { gender: 'female', age: 'elderly', pitch: '' } as const
    actions.handleSettingsChange({ design })
  })
  // Has to come first: while the balance is unknown it holds nothing back, and the text of 9
  // characters would pass.
  await expect.poll(() => state().balance).toBe(8)
  const canGenerate = async (text: string) => {
    await act(async () => actions.handleSettingsChange({ text }))
    return state().canGenerate
  }
  // The first text is blank, the second has 9 characters for 8 credits. The next one has exactly 8
  // and is allowed.
  expect([await canGenerate(' '), await canGenerate('xin chào!')]).toEqual([false, false])
  expect(await canGenerate('xin chào')).toBe(true)

  const sent = sentTo('design', 'j1')
  // `void` keeps act from waiting for the whole submission; the request is awaited by itself
  // below.
  await act(async () => void actions.handleSubmit())
  expect(await sent).toEqual({
    text: 'xin chào',
    instruct: 'Female, Elderly',
    numStep: 32,
    speed: 1,
  })
  await expect.poll(() => voicePhaseLabel(state(), i18n.t)).toBe('Generating voice...')
  expect(state()).toMatchObject({ isBusy: true, hasPending: true, canGenerate: false })

  // Changed before the job completes, so that the 0 seen below can only come from asking for the
  // balance again.
  service.state.voiceCredits = 0
  await act(async () => {
    upsertVoiceJob(project.id, { id: 'j1', status: 'completed', localPath: '/shop/a.wav' })
  })
  expect(state().resultJob?.id).toBe('j1')
  await expect.poll(() => state().balance).toBe(0)
})

// A string is the path of a recording to pick, an object a voice to choose. The last column is
// what the request holds besides the text and the usual numbers: a sample voice drops its old
// refText, and a kept one has it trimmed.
test.each<[string, Partial<VoiceSource> | string, object]>([
  ['a sample voice', { templateId: 't1', refText: 'old' }, { templateId: 't1' }],
  [
    'a voice that the user keeps',
    { sourceType: 'user', userVoiceId: 'u1', refAudioKey: 'k1', refText: ' à ' },
    { refAudioKey: 'k1', refText: 'à' },
  ],
  ['a recording', '/a.wav', { refAudioKey: 'uploaded' }],
])('%s is cloned', async (_, source, voice) => {
  takeUpload()
  const { state, actions } = await open()
  await act(async () => actions.handleSettingsChange({ text: 'chào' }))
  // There is a text, but no voice has been chosen yet.
  expect(state().canGenerate).toBe(false)
  await act(async () => {
    if (typeof source !== 'string') return actions.handleVoiceChoice(source)
    await actions.handlePickAudio(source)
    actions.handleConfirmChange(true)
  })
  expect(state().canGenerate).toBe(true)
  const sent = sentTo('clone', 'j1')
  await act(async () => void actions.handleSubmit())
  expect(await sent).toEqual({ text: 'chào', numStep: 32, speed: 1, ...voice })
  await expect.poll(() => state().hasPending).toBe(true)
  // Only a recording is kept as a new voice; the other two sources must not lead to a call.
  const recordings = typeof source === 'string' ? [source] : []
  await expect.poll(() => keepRecording.mock.calls.map(([, { path }]) => path)).toEqual(recordings)
})

// While the list of voices isn't there, a chosen one counts as existing. The refusal may therefore
// come late, and is polled for.
test('a voice that exists no longer has to be chosen again', async () => {
  const { state, actions } = await open()
  const choose = (userVoiceId: string) =>
    act(async () =>
      actions.handleVoiceChoice({ sourceType: 'user', refAudioKey: 'k1', userVoiceId }),
    )
  await choose('u1')
  expect(state().sourceReady).toBe(true)
  await choose('gone')
  await expect.poll(() => state().sourceReady).toBe(false)
})

test('voices that did not come can be asked for again, and a chosen one may exist', async () => {
  // Queued twice, so that a second request for the list fails as well.
  const fail = () => new Response('', { status: 500 })
  service.answerNext('/server/voice/library', fail)
  service.answerNext('/server/voice/library', fail)
  const { state, actions } = await open()
  await act(async () =>
    actions.handleVoiceChoice({ sourceType: 'user', refAudioKey: 'k2', userVoiceId: 'u2' }),
  )
  await expect.poll(() => state().areVoicesMissing).toBe(true)
  // Without a list nothing speaks against "u2". Once the reload brings a list with just "u1", the
  // same choice is no longer ready.
  expect(state().sourceReady).toBe(true)
  await act(async () => actions.handleReloadVoices())
  await expect.poll(() => state().voices).toMatchObject([{ id: 'u1' }])
  expect(state()).toMatchObject({ areVoicesMissing: false, sourceReady: false })
})

test('a recording is kept once it is accepted, also if the user has left by then', async () => {
  // The promise below puts its resolver here at once, so the test decides when the service
  // answers.
  let answer = (_: Response) => {}
  const answered = new Promise<Response>((resolve) => {
    answer = resolve
  })
  service.answerNext('/server/voice/clone', () => answered)
  takeUpload()
  const { actions } = await open()
  await act(() => actions.handlePickAudio('/a.wav'))
  await act(async () => void actions.handleSubmit())
  await act(async () => isOnScreen.set(false))
  // Looked at while the request is still open: sending alone must not keep the recording.
  expect(keepRecording).not.toHaveBeenCalled()
  answer(Response.json({ jobId: 'j1' }))
  await expect.poll(() => keepRecording).toHaveBeenCalledOnce()
})

test('a recording that the user is bringing is there when they come back', async () => {
  const { state, actions } = await open()
  await act(() => actions.handlePickAudio('/a.wav'))
  // Taken before the screen goes away. Leaving unmounts the hook, so equal values afterwards must
  // come from the work, not from the component.
  const { settings, recording } = state()
  await act(async () => isOnScreen.set(false))
  await act(async () => isOnScreen.set(true))
  expect(state()).toMatchObject({ settings, recording })
  expect(recording?.path).toBe('/a.wav')
})

test('the speech model of each language knows words or not', async () => {
  // Replaced before the work starts, so that the first question about the model is answered here
  // too. It says yes when "en" is among the arguments.
  vi.spyOn(api, 'invoke').mockImplementation(async (channel, ...args) =>
    channel === 'stt:knows_words' ? JSON.stringify(args).includes('en') : null,
  )
  const { state, actions } = await open()
  await expect.poll(() => state().knowsWords).toBe(false)
  await act(async () => actions.handleRefLanguageChange('en'))
  await expect.poll(() => state().knowsWords).toBe(true)
})

test('a recording that was deleted meanwhile has to be chosen again', async () => {
  const { state, actions } = await open()
  // The stub picks any path, so the missing file is noticed only on submitting. The choice is then
  // cleared, and the problem stays until the mode is changed.
  await act(() => actions.handlePickAudio('/gone.wav'))
  await act(async () => void actions.handleSubmit())
  const { settings } = state()
  expect(genModeOf(settings)).toBe('mine')
  expect(settings.cloneSource).toMatchObject({ sourceType: 'user', refAudioPath: '' })
  expect(state()).toMatchObject({
    recording: null,
    problem: 'voice.errors.audioFileMissing',
    isBusy: false,
  })
  await act(async () => actions.handleGenModeChange('template'))
  expect(state().problem).toBeNull()
})

test('a voice can be asked for while nobody knows the balance', async () => {
  // This answer never comes, so the balance stays null, and a text of 17 characters can be sent.
  service.answerNext('/server/voice/credits', () => new Promise(() => {}))
  const { state, actions } = await open()
  await act(async () => {
    actions.handleVoiceChoice({ templateId: 't1' })
    actions.handleSettingsChange({ text: 'longer than eight' })
  })
  expect(state()).toMatchObject({ balance: null, canGenerate: true })
  sentTo('clone', 'j1')
  await act(async () => void actions.handleSubmit())
  await expect.poll(() => readVoiceJobs(project.id)).toHaveLength(1)
})

const voice = { userVoiceId: 'u1', refAudioKey: 'k1' }

// The last column names only what differs from the defaults. A text of 4 is no string and gives
// way to the empty one; an unfinished upload goes back to the usual source, but its text stays.
test.each([
  ['nothing', null, {}],
  [
    'fields of an earlier version',
    { cloneSourceType: 'user', ...voice, designGender: 'Female', designPitch: 'low', speed: 3 },
    {
      cloneSource: { ...DEFAULT_VOICE_SOURCE, sourceType: 'user', ...voice },
      design: { gender: 'female', age: '', pitch: 'low' },
      speed: 3,
    },
  ],
  [
    'words for the service',
    { mode: 'design', instruct: 'Elderly, Female', text: 4 },
    { mode: 'design', design: { gender: 'female', age: 'elderly', pitch: '' } },
  ],
  [
    'a recording that was being brought',
    { cloneSource: { sourceType: 'upload', refAudioPath: '/a.wav' }, text: 'chào' },
    { text: 'chào' },
  ],
])('of stored settings, %s is understood', (_, stored, read) => {
  const usual = { mode: 'clone', cloneSource: DEFAULT_VOICE_SOURCE, text: '', speed: 1 }
  expect(voiceSettings.parse(stored)).toEqual({ ...usual, design: EMPTY_DESIGN_SOURCE, ...read })
})

test('what was filled in is there after a restart', async () => {
  const { actions } = await open()
  await act(async () => actions.handleSettingsChange({ text: 'chào' }))
  // The draft is written some time after the change; starting the work again before that would
  // find the old text.
  await expect.poll(() => host.drafts.get('voice-settings')).toContain('chào')
  // A second start for the same project, which has to get the text from the stored draft.
  const work = await voiceWork.start(project)
  onTestFinished(work.stop)
  expect(work.state.get().settings.text).toBe('chào')
})
