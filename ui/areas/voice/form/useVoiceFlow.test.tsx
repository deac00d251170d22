/*
 * Exercises the hook behind the voice form against a stubbed host and a stubbed service, from
 * filled-in fields to the request that is sent and the state that follows. `beforeEach` sets up a
 * new project, host and signed-in service, then `open` starts the voice work for that project and
 * renders the hook over it. The work is started apart from the hook, so it goes on when
 * `isOnScreen` takes the hook away. Answers of the service are queued with `answerNext` ahead of
 * the action that asks for them. The tests at the end look at stored settings: how they are
 * parsed, and that they come back when the work is started again.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { createAtom, useAtom } from '@xstate/store-react'
import { act, type ReactNode } from 'react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { i18n } from '../../../i18n/i18n'
import { keepWorking, startWork } from '../../../project/work'
import { renderHook } from '../../../testing/render'
import { signIn } from '../../../testing/signIn'
import { stubVoiceHost } from '../../../testing/voiceHost'
import { EMPTY_DESIGN_SOURCE } from '../work/voiceDesign'
import { readVoiceJobs, upsertVoiceJob } from '../work/voiceJobs'
import { voiceSettings } from '../work/voiceSettings'
import { DEFAULT_VOICE_SOURCE, type VoiceSource } from '../work/voiceSource'
import { voiceWork } from '../work/voiceWork'
import { useVoiceFlow } from './useVoiceFlow'

// Expectations below compare English texts such as 'Generating voice...', so the language has to
// be settled before the first test runs.
await i18n.changeLanguage('en')

let host: ReturnType<typeof stubVoiceHost>
let service: Awaited<ReturnType<typeof signIn>>
let project: { id: string; dir: string }

/**
 * `vi.mock` is lifted above the imports, and its factory uses these two. `vi.hoisted` lifts them
 * as well, so that they exist by then.
 */
const { saveUploadedVoice, saveVoiceFromFile } = vi.hoisted(() => ({
  ...{ saveUploadedVoice: vi.fn(), saveVoiceFromFile: vi.fn() },
}))
/** A recording that is ready. */
vi.mock('./useUserVoices', () => ({
  useUserVoices: () => ({
    probe: { status: 'ok', info: { path: '', sizeBytes: 1, durationSeconds: 9 } },
    uploadConfirmed: true,
    ...{ saveUploadedVoice, saveVoiceFromFile, clearProbe() {} },
    // The id 'gone' plays a voice that was deleted; any other id counts as present.
    mayHaveVoice: (id: string) => id !== 'gone',
  }),
}))

beforeEach(async () => {
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  localStorage.clear()
  // Calls are compared as a whole list later on, so those of an earlier test must not be left in
  // it.
  saveUploadedVoice.mockClear()
  isOnScreen.set(true)
  // Jobs are looked up by project id. A new id for each test keeps the jobs of one test out of the
  // next.
  project = { id: crypto.randomUUID(), dir: '/shop' }
  host = stubVoiceHost()
  // Eight credits are exactly the length of 'xin chào', which lets the first test check both sides
  // of the limit.
  service = await signIn({ voiceCredits: 8 })
})

/**
 * Setting this to false unmounts the hook under test, as if the user had gone to another screen.
 */
const isOnScreen = createAtom(true)
const Around = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={new QueryClient()}>
    {useAtom(isOnScreen) && children}
  </QueryClientProvider>
)

/**
 * The work has to be started before the hook is rendered, because the hook takes its settings and
 * state machine from it. What `keepWorking` returns is run when the test ends.
 */
async function open() {
  onTestFinished(keepWorking(await startWork([voiceWork], project), () => {}))
  return renderHook(() => useVoiceFlow(), Around)
}

/** Answers what the service is sent next. */
const sentTo = (path: string, jobId: string) =>
  new Promise((resolve) =>
    service.answerNext(`/server/voice/${path}`, async (request) => {
      // The body is handed to the test before the reply goes out, so a test can await the request
      // and then watch what the returned job id leads to.
      resolve(await request.json())
      return Response.json({ jobId })
    }),
  )

test('a designed voice is asked for as it was filled in, and can be kept', async () => {
  const flow = await open()
  await act(async () => flow.current.handleGenModeChange('design'))
  await act(async () =>
    flow.current.setDesignSource({ ...EMPTY_DESIGN_SOURCE, gender: 'female', age: 'elderly' }),
  )
  // Until the credits are answered the balance is null, and null lets a text of any length pass.
  // The length checks below mean something only once 8 has arrived.
  await expect.poll(() => flow.current.balance).toBe(8)
  const canGenerate = async (text: string) => {
    await act(async () => flow.current.handleTextChange(text))
    return flow.current.canGenerate
  }
  // A single space is blank after trimming, and 'xin chào!' has 9 characters against 8 credits.
  expect([await canGenerate(' '), await canGenerate('xin chào!')]).toEqual([false, false])
  expect(await canGenerate('xin chào')).toBe(true)

  // Queued before the submit, or the request would find no answer waiting for it.
  const sent = sentTo('design', 'j1')
  await act(async () => flow.current.handleSubmit())
  // The chosen gender and age are joined into one instruction; the pitch was left empty and adds
  // nothing to it.
  expect(await sent).toEqual({
    ...{ text: 'xin chào', instruct: 'Female, Elderly', numStep: 32, speed: 1 },
  })
  await expect.poll(() => flow.current.phaseLabel).toBe('Generating voice...')
  // Text and credits would still do, but a voice that is under way blocks the next one.
  expect(flow.current).toMatchObject({ isBusy: true, hasPending: true, canGenerate: false })

  // Plays the job finishing with its file on disk. The id must be the one the service returned,
  // since the result is found by it.
  await act(async () => {
    upsertVoiceJob(project.id, { id: 'j1', status: 'completed', localPath: '/shop/a.wav' })
  })
  expect(flow.current.resultJob?.id).toBe('j1')
  await act(async () => flow.current.keepVoice.handleRequestKeep())
  expect(flow.current.keepVoice).toMatchObject({ open: true, name: 'Female · Elderly' })
  saveVoiceFromFile.mockResolvedValueOnce({
    ...{ status: 'error', messageKey: 'voice.clone.audioTooShort' },
  })
  // A failed save comes back as a message key, which the dialog shows as translated text.
  await act(async () => flow.current.keepVoice.handleSave())
  expect(flow.current.keepVoice.error).toBe('Clip shorter than 8 seconds')
  saveVoiceFromFile.mockResolvedValueOnce({ status: 'saved' })
  await act(async () => flow.current.keepVoice.handleSave())
  expect(saveVoiceFromFile).toHaveBeenLastCalledWith({
    ...{ sourcePath: '/shop/a.wav', name: 'Female · Elderly', refText: '', language: 'vi' },
  })
  // Keeping a designed voice takes the form from designing to cloning.
  expect(flow.current).toMatchObject({
    mode: 'clone',
    keepVoice: { open: false, keptJobId: 'j1' },
  })
})

// Each row gives the change to the default source and the fields that should reach the service for
// it. A sample voice drops the old `refText`, ' à ' is trimmed to 'à', and a blank ' ' is left out
// of the request altogether.
test.each<[string, Partial<VoiceSource>, object]>([
  ['a sample voice', { templateId: 't1', refText: 'old' }, { templateId: 't1' }],
  [
    'a voice that the user keeps',
    { sourceType: 'user', userVoiceId: 'u1', refAudioKey: 'k1', refText: ' à ' },
    { refAudioKey: 'k1', refText: 'à' },
  ],
  [
    'a recording',
    { sourceType: 'upload', refAudioPath: '/a.wav', refText: ' ' },
    { refAudioKey: 'uploaded' },
  ],
])('%s is cloned', async (_, source, voice) => {
  // Submitting a recording first checks that its file exists, so the host has to know the path.
  host.files.add('/a.wav')
  service.answerNext('/server/voice/uploads/presign', () =>
    Response.json({ key: 'uploaded', uploadUrl: 'https://files.example.com/a' }),
  )
  const flow = await open()
  await act(async () => flow.current.handleTextChange('chào'))
  // The text is there, but the default source names no voice yet.
  expect(flow.current.canGenerate).toBe(false)
  await act(async () => flow.current.setCloneSource({ ...DEFAULT_VOICE_SOURCE, ...source }))
  expect(flow.current.canGenerate).toBe(true)
  const sent = sentTo('clone', 'j1')
  await act(async () => flow.current.handleSubmit())
  expect(await sent).toEqual({ text: 'chào', numStep: 32, speed: 1, ...voice })
  await expect.poll(() => flow.current.hasPending).toBe(true)
  // Only the recording is handed over for keeping, with its blank transcript trimmed to ''.
  const kept = source.refAudioPath ? [[{ audioPath: '/a.wav', refText: '' }]] : []
  await expect.poll(() => saveUploadedVoice.mock.calls).toEqual(kept)
})

test('a voice that exists no longer has to be chosen again', async () => {
  const flow = await open()
  const source = { ...DEFAULT_VOICE_SOURCE, sourceType: 'user', refAudioKey: 'k1' } as const
  const choose = (userVoiceId: string) =>
    act(async () => flow.current.setCloneSource({ ...source, userVoiceId }))
  await choose('u1')
  expect(flow.current.sourceReady).toBe(true)
  // The audio key is still 'k1', yet the source is not ready, because the voice it came from is no
  // longer there.
  await choose('gone')
  expect(flow.current.sourceReady).toBe(false)
})

test('a recording is kept once it is accepted, also if the user has left by then', async () => {
  // The promise below swaps in its own `resolve` at once. Calling `answer` later releases the
  // reply, so the test decides when the service accepts.
  let answer = (_: Response) => {}
  const answered = new Promise<Response>((resolve) => {
    answer = resolve
  })
  service.answerNext('/server/voice/clone', () => answered)
  const flow = await open()
  host.files.add('/a.wav')
  service.answerNext('/server/voice/uploads/presign', () =>
    Response.json({ key: 'uploaded', uploadUrl: 'https://files.example.com/a' }),
  )
  const source = { ...DEFAULT_VOICE_SOURCE, sourceType: 'upload', refAudioPath: '/a.wav' } as const
  await act(async () => flow.current.setCloneSource(source))
  await act(async () => flow.current.handleSubmit())
  await act(async () => isOnScreen.set(false))
  // The request is still open at this point, and a recording is not kept before it is accepted.
  expect(saveUploadedVoice).not.toHaveBeenCalled()
  answer(Response.json({ jobId: 'j1' }))
  // Keeping waits on the state machine and not on a mounted component, so leaving the screen does
  // not cancel it.
  await expect.poll(() => saveUploadedVoice).toHaveBeenCalledOnce()
})

test('a recording that the user is bringing is there when they come back', async () => {
  const flow = await open()
  const clip = { refAudioPath: '/a.wav', refText: 'chào' }
  const source = { ...DEFAULT_VOICE_SOURCE, sourceType: 'upload', ...clip } as const
  await act(async () => flow.current.setCloneSource(source))
  await act(async () => isOnScreen.set(false))
  await act(async () => isOnScreen.set(true))
  // The source lives in the settings of the work and not in the hook's own state, so mounting the
  // hook again finds it.
  expect(flow.current.cloneSource).toEqual(source)
})

test('a recording that was deleted meanwhile has to be chosen again', async () => {
  const flow = await open()
  // This path was never added to `host.files`, so the check for the file fails on submit.
  const source = { ...DEFAULT_VOICE_SOURCE, sourceType: 'upload', refAudioPath: '/gone' } as const
  await act(async () => flow.current.setCloneSource(source))
  await act(async () => flow.current.handleSubmit())
  expect(flow.current).toMatchObject({
    genMode: 'mine',
    cloneSource: { sourceType: 'user', refAudioPath: '' },
    localError: expect.stringContaining('has been moved or deleted'),
    isBusy: false,
  })
  await act(async () => flow.current.handleGenModeChange('template'))
  expect(flow.current.localError).toBeNull()
})

test('a voice can be asked for while nobody knows the balance', async () => {
  // A promise that never settles keeps the balance at null for the whole test.
  service.answerNext('/server/voice/credits', () => new Promise(() => {}))
  const flow = await open()
  await act(async () => {
    flow.current.setCloneSource({ ...DEFAULT_VOICE_SOURCE, templateId: 't1' })
    // These 17 characters would be refused with the 8 credits of the account if the balance were
    // known.
    flow.current.handleTextChange('longer than eight')
  })
  expect(flow.current).toMatchObject({ balance: null, canGenerate: true })
  sentTo('clone', 'j1')
  await act(async () => flow.current.handleSubmit())
  await expect.poll(() => readVoiceJobs(project.id)).toHaveLength(1)
})

const voice = { userVoiceId: 'u1', refAudioKey: 'k1' }

// Each row gives what was stored and where the result differs from the defaults. Older field names
// and instruction words are turned into the present design fields, a `text` of 4 is no string and
// falls back to '', and a half-brought recording is dropped while the text beside it stays.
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
  const flow = await open()
  await act(async () => flow.current.handleTextChange('chào'))
  // The draft has to be written before the work starts a second time, since that start reads it
  // back.
  await expect.poll(() => host.drafts.get('voice-settings')).toContain('chào')
  const work = await voiceWork.start(project)
  onTestFinished(work.stop)
  expect(work.settings.get().text).toBe('chào')
})
