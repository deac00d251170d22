/*
 * Tests how recordings and designed voices become voices that the service keeps, and how the form
 * follows. Requests and host calls are answered from here: the service's list is a variable that
 * registering changes, and the steps are logged in order. Each test opens a store with a recording
 * chosen, runs an action and polls the store, the query cache or the trash calls, as much of the
 * work goes on in the background.
 */
import { toast } from 'sonner'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { SttAnalysis } from '../../../../common/speech'
import type { CloudVoiceRecord } from '../../../../common/voice'
import { queryClient } from '../../../client/queryClient'
import { answers } from '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import { signIn } from '../../../testing/signIn'
import { sampleJob, sampleStore } from '../gallery/SampleVoices'
import { ownVoicesQuery } from './ownVoices'
import { keepRecordings, removeOldClips } from './recording/keepRecordings'
import { keepRecording } from './recording/keepVoice'
import { actionsOn } from './voiceActions'
import { newVoiceJobs } from './voiceJob'
import { addVoiceJobs, readVoiceJobs } from './voiceJobs'
import { DEFAULT_VOICE_SOURCE } from './voiceSource'
import type { VoiceStore } from './voiceStore'

// The expected name 'Your voice' is English wording, so the language is set before any test runs.
await i18n.changeLanguage('en')

const LIBRARY = '/server/voice/library'
/**
 * A clip in the samples folder, named by an id and .ref.wav. Such a clip may be trashed once it is
 * kept, unlike a file that lies where the user put it.
 */
const CLIP = '/project/voices/samples/0b5c2f4e-93a1-4b6d-8a55-1f2e3d4c5b6a.ref.wav'
/**
 * The file made for the upload lies beside its source under a random id, so a pattern has to match
 * it.
 */
const VOICE_FILE = expect.stringMatching(/^\/project\/voices\/samples\/[0-9a-f-]{36}\.voice\.wav$/)

/**
 * The name equals the id unless given, so lists of names below read like lists of ids.
 */
const voice = (id: string, more: Partial<CloudVoiceRecord> = {}): CloudVoiceRecord => ({
  id,
  name: id,
  createdAt: '',
  refAudioKey: `${id}.wav`,
  previewUrl: '',
  sizeBytes: 1,
  ...more,
})

/** What the service keeps, and what it was asked for. */
let voices: CloudVoiceRecord[]
/**
 * Notes presign, upload and register in the order they come; reading the list leaves no entry.
 */
let asked: string[]
let service: Awaited<ReturnType<typeof signIn>>
const trash = vi.fn(async (_path: string) => {})

/** Answers all requests of a path in place of the service. */
function answerAll(path: string, answer: (request: Request) => object | Promise<object>) {
  // An answer serves one request. It is set again before the wait, so that a second request finds
  // one while the first is still being worked on.
  service.answerNext(path, async (request) => {
    answerAll(path, answer)
    return Response.json(await answer(request))
  })
}

beforeEach(async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // The trash mock is shared by all tests, and calls from an earlier one would spoil the exact
  // lists expected below.
  vi.clearAllMocks()
  vi.spyOn(api.fs, 'trash').mockImplementation(trash)
  vi.spyOn(api.fs, 'exists').mockResolvedValue(true)
  // A time of 0 is 1970, so files count as old unless a test says otherwise. The size of 1 comes
  // back as sizeBytes.
  vi.spyOn(api.fs, 'stat').mockResolvedValue({ size: 1, mtime: 0, isDirectory: false })
  // Jobs in the storage and voices in the query cache outlast a test.
  localStorage.clear()
  queryClient.clear()
  voices = [voice('lan'), voice('minh')]
  asked = []
  service = await signIn()
  answerAll(`${LIBRARY}/uploads/presign`, () => {
    asked.push('presign')
    return { uploadUrl: 'https://example.com/put', key: 'k1' }
  })
  answerAll(LIBRARY, async (request) => {
    if (request.method === 'GET') return { voices }
    // What is posted goes to the front under the id 'new', so voices[0] is the latest registration
    // and a further GET includes it.
    const { name, ...body } = await request.json()
    asked.push(`register ${name}`)
    voices = [voice('new', { name, ...body }), ...voices]
    return voices[0] ?? {}
  })
  // Tests overwrite single entries of this shared object, so each one starts by setting them all
  // again.
  Object.assign(answers, {
    probe_media: () => ({ video_codec: null, audio_codec: 'aac', duration_secs: 9 }),
    'stt:has_model': () => true,
    'stt:knows_words': () => true,
    'voice:analyze_ref': ({ language }: { language: string }) =>
      ({
        speech: null,
        text: `Heard in ${language}`,
        tokens: [],
        timestamps: [],
      }) as Partial<SttAnalysis>,
    trim_audio: () => ({ success: true }),
    'voice:upload_file': () => void asked.push('upload'),
  })
})

const upload = { ...DEFAULT_VOICE_SOURCE, sourceType: 'upload', refAudioPath: CLIP } as const

/** With a recording in the form, and the voices that the user keeps. */
async function open() {
  const store = sampleStore({ cloneSource: upload })
  // Fills the cache that names() reads; before that it would give undefined.
  const kept = await queryClient.fetchQuery(ownVoicesQuery)
  // Functions rather than values, so that expect.poll sees the state anew at each try. This one
  // reads the cache without a request, which also shows changes that the service hasn't confirmed.
  const names = () => queryClient.getQueryData(ownVoicesQuery.queryKey)?.map(({ name }) => name)
  const source = () => store.settings.get().cloneSource
  const probe = () => store.recording.get()?.probe
  return { store, actions: actionsOn(store), kept, names, source, probe }
}

const recording = { path: CLIP, text: 'chào' }

/** The service has accepted a voice that is taken from the recording. */
function acceptVoice({ project }: VoiceStore) {
  const id = crypto.randomUUID()
  addVoiceJobs(project.id, newVoiceJobs([{ id, kind: 'clone', text: 'mua ngay' }], recording))
}

test('the recording of two jobs is kept as one voice, also after the application has ended', async () => {
  const { store, names, source } = await open()
  // One job is there before the watching starts, as if left from an earlier run, and one comes
  // after. Both name the same recording, yet one registration is expected.
  acceptVoice(store)
  const stop = keepRecordings(store)
  acceptVoice(store)
  // Stops the watching even when an expectation fails.
  onTestFinished(stop)
  await expect.poll(names).toEqual(['Your voice', 'lan', 'minh'])
  expect(asked).toEqual(['presign', 'upload', 'register Your voice'])
  expect(voices[0]).toMatchObject({ refAudioKey: 'k1', refText: 'chào', durationSeconds: 9 })
  const chosen = { sourceType: 'user', userVoiceId: 'new', refAudioKey: 'k1', refText: 'chào' }
  await expect.poll(source).toEqual({ ...DEFAULT_VOICE_SOURCE, ...chosen })
  // The file made for the upload goes first, then the clip itself.
  await expect.poll(() => trash.mock.calls).toEqual([[VOICE_FILE], [CLIP]])
  // Jobs that still name a recording; none may be left once it is kept.
  const left = () => readVoiceJobs(store.project.id).filter((job) => job.recording)
  await expect.poll(left).toEqual([])
})

test('clips that nothing came of are removed after a day, but not what the user has put there', async () => {
  const { store } = await open()
  // The digit a gives aaaaaaaa-0000-0000-0000-000000000000.ref.wav, which has the shape of the
  // application's own clip names.
  const [old, fresh] = ['a', 'b'].map(
    (digit) => `${digit.repeat(8)}-0000-0000-0000-000000000000.ref.wav`,
  )
  vi.spyOn(api.fs, 'readdir').mockResolvedValue([old ?? '', fresh ?? '', 'Lan.wav'])
  vi.spyOn(api.fs, 'stat').mockImplementation(async (path) => {
    // Lan.wav gets the time 0 as well, so it is its name and not its age that spares it.
    const mtime = path.endsWith(`${fresh}`) ? Date.now() : 0
    return { size: 1, mtime, isDirectory: false }
  })
  await removeOldClips(store)
  expect(trash.mock.calls).toEqual([[`/shop/voices/samples/${old}`]])
})

test('a voice that the user chooses meanwhile stays chosen', async () => {
  const { store, names, source } = await open()
  const chosen = { sourceType: 'user', userVoiceId: 'lan' } as const
  // The choice falls in the middle of the upload, after keeping has begun and before the voice is
  // registered.
  answers['voice:upload_file'] = () => store.choose(chosen)
  await keepRecording(store, recording)
  expect(names()).toContain('Your voice')
  expect(source()).toEqual({ ...DEFAULT_VOICE_SOURCE, ...chosen })
})

test('a recording of the user keeps its name, and its place', async () => {
  const { store } = await open()
  // The voice takes the file name without its extension, and the file isn't trashed, as it lies
  // outside the samples folder.
  await keepRecording(store, { ...recording, path: '/clips/Lan đọc.m4a' })
  expect(asked).toContain('register Lan đọc')
  expect(trash).not.toHaveBeenCalledWith('/clips/Lan đọc.m4a')
})

test('a designed voice is kept too, with what is heard in it, and reads the next text', async () => {
  const { store, actions, source } = await open()
  // Starts in the other mode, so that the switch to 'clone' checked below is a real change.
  store.change({ mode: 'design' })
  const job = sampleJob('j1', { localPath: '/project/voices/a.wav', text: 'Hello' })
  expect(await actions.handleKeepVoice(job, 'Mai')).toBeNull()
  expect(voices[0]).toMatchObject({ name: 'Mai', refText: 'Heard in en', durationSeconds: 9 })
  // Just the file made for the upload goes; the designed voice's own a.wav stays.
  expect(trash.mock.calls).toEqual([
    [expect.stringMatching(/^\/project\/voices\/[0-9a-f-]{36}\.voice\.wav$/)],
  ])
  expect(source().userVoiceId).toBe('new')
  expect([store.settings.get().mode, store.keptJobId.get()]).toEqual(['clone', 'j1'])

  // With the file gone the same call returns the key of a message, where null meant success.
  vi.spyOn(api.fs, 'exists').mockResolvedValue(false)
  expect(await actions.handleKeepVoice(job, 'Mai')).toBe('voice.errors.audioFileMissing')
})

/**
 * Rejects when called, not when defined, so no rejection is left unhandled before the test runs.
 */
const refuse = () => Promise.reject(new Error('refused'))
// Cutting and uploading both come before the registration, so a failure in either leaves the form
// on the recording.
test.each<[string, typeof answers]>([
  ['cut', { trim_audio: refuse }],
  ['uploaded', { 'voice:upload_file': refuse }],
])('a recording that cannot be %s stays where it is, and the user is told', async (_, refusal) => {
  const { store, source } = await open()
  Object.assign(answers, refusal)
  await keepRecording(store, recording)
  expect(store.problem.get()).toBe('voice.clone.cloudSaveFailed')
  expect(source().sourceType).toBe('upload')
  expect(trash).not.toHaveBeenCalledWith(CLIP)
})

test('a change shows at once, and goes back when the service refuses it', async () => {
  const { store, actions, kept, names, source } = await open()
  const [lan, minh] = kept
  if (!lan || !minh) throw new Error('The voices are missing')
  store.choose({ sourceType: 'user', userVoiceId: 'minh' })
  const change = async (id: string, request: () => void, shown: string[]) => {
    // Replaced at once, as a promise runs its executor synchronously. The answer then waits until
    // the changed list has been seen.
    let refuse = () => {}
    const refusal = new Promise<Response>((resolve) => {
      refuse = () => resolve(new Response('', { status: 500 }))
    })
    service.answerNext(`${LIBRARY}/${id}`, () => refusal)
    request()
    await expect.poll(names).toEqual(shown)
    refuse()
    await expect.poll(names).toEqual(['lan', 'minh'])
  }
  // The spaces around the name are trimmed before it shows.
  await change('lan', () => actions.handleRenameVoice(lan, ' Lan mới '), ['Lan mới', 'minh'])
  await change('minh', () => actions.handleRemoveVoice(minh), ['lan'])
  // 'minh' was chosen when it was removed. The refusal brings it back to the list, but the form
  // stays on the default source.
  expect(source()).toEqual(DEFAULT_VOICE_SOURCE)
})

test('what the service does not take is told to the user', async () => {
  const { actions, kept, names } = await open()
  const told = vi.spyOn(toast, 'error').mockReturnValue('')
  // Comes after open(), which still needs a working service to load the voices.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
  for (const voice of kept) actions.handleRemoveVoice(voice)
  // Both removals run at the same time, and each failure has its own message.
  await expect.poll(() => told.mock.calls).toHaveLength(2)
  expect(names()?.sort()).toEqual(['lan', 'minh'])
})

/** Until the returned function is called, the clip of this recording isn't ready. */
function holdClip(path: string) {
  let finish = () => {}
  const slow = new Promise<void>((resolve) => {
    finish = resolve
  })
  // Just the given path waits, so a recording picked later can overtake it.
  answers.trim_audio = async ({ input: { input_path, output_path } }) => {
    if (input_path === path) await slow
    return { task_id: '', output_path, success: true, error: null }
  }
  return finish
}

test('the user sees how far their recording is', async () => {
  const { actions, source, probe } = await open()
  const finish = holdClip('/new.m4a')
  // Not awaited, since the state in between is what the next line checks.
  actions.handlePickAudio('/new.m4a')
  expect(probe()).toEqual({ status: 'probing', path: '/new.m4a' })
  finish()
  const path = expect.stringMatching(/samples.*\.ref\.wav$/)
  const info = { path, sizeBytes: 1, durationSeconds: 9 }
  await expect.poll(probe).toEqual({ status: 'ok', info })
  expect(source().refAudioPath).toEqual(path)
})

test('the recording that the user is bringing counts, whatever comes before its clip is ready', async () => {
  const { store, actions, names, source } = await open()
  const finish = holdClip('/new.m4a')
  actions.handlePickAudio('/new.m4a')
  // Runs to its end while the new clip is still held back, so it could otherwise choose the kept
  // voice.
  await keepRecording(store, recording)
  expect(names()).toContain('Your voice')
  finish()
  await expect.poll(() => source().refAudioPath).toMatch(/samples.*\.ref\.wav$/)
  expect(source()).toMatchObject({ sourceType: 'upload', userVoiceId: '' })
  expect(source().refAudioPath).not.toBe(CLIP)
})

test('of two recordings the one that was picked last counts', async () => {
  const { actions, source, probe } = await open()
  const finishSlow = holdClip('/slow.m4a')
  const slow = actions.handlePickAudio('/slow.m4a')
  const fast = actions.handlePickAudio('/fast.m4a')
  expect(probe()).toEqual({ status: 'probing', path: '/fast.m4a' })
  await fast
  const chosen = source()
  expect([probe()?.status, chosen.refText]).toEqual(['ok', 'heard in vi'])
  finishSlow()
  // Waits for the slow one to end, so that a late write to the form would show in the comparison.
  await slow
  expect(source()).toEqual(chosen)
})

test('another language brings its own text, unless the user has written one', async () => {
  const { store, actions, source, probe } = await open()
  // Without a model for the words of a language no text is heard, so the first clip, in
  // Vietnamese, starts with an empty one.
  answers['stt:knows_words'] = ({ language }) => language === 'en'
  await actions.handlePickAudio('/a.m4a')
  const { refAudioPath: first, refText: nothing } = source()
  expect(nothing).toBe('')

  actions.handleRefLanguageChange('en')
  await expect.poll(() => source().refText).toBe('Heard in en')
  // The language change has the clip made anew, and the one it replaces is trashed.
  expect(trash.mock.calls).toEqual([[first]])

  // Differs from what was heard, so it counts as the user's. Vietnamese would give an empty text
  // here, which makes an overwrite visible.
  store.change({ cloneSource: { ...source(), refText: 'What I said' } })
  actions.handleRefLanguageChange('vi')
  await expect.poll(() => probe()?.status).toBe('ok')
  expect(source().refText).toBe('What I said')
})
