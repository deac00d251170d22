/*
 * Exercises useUserVoices together with the library and reference-clip hooks it is built on, with
 * the service, the host calls and the file system answered by fakes. beforeEach sets these up and
 * resets the atoms, since those live at module level and outlast a test. openForm renders the hook
 * and waits for the first list; a test then acts on form.current and polls until the work has
 * settled. Leaving the screen is played by switching isOnScreen off, which unmounts the hook while
 * the atoms and the query client stay.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { createAtom, useAtom } from '@xstate/store-react'
import { act, type ReactNode, type SetStateAction, useState } from 'react'
import { toast } from 'sonner'
import { beforeEach, expect, test, vi } from 'vitest'
import type { SttAnalysis } from '../../../../common/speech'
import type { CloudVoiceRecord } from '../../../../common/voice'
import { answers } from '../../../gallery/fakeHost'
import { i18n } from '../../../i18n/i18n'
import { renderHook } from '../../../testing/render'
import { signIn } from '../../../testing/signIn'
import type { PickedRecording } from '../work/recording/referenceClip'
import { DEFAULT_VOICE_SOURCE, type VoiceSource } from '../work/voiceSource'
import { useUserVoices } from './useUserVoices'

await i18n.changeLanguage('en')

const LIBRARY = '/server/voice/library'
const CLIP = '/project/voices/samples/0b5c2f4e-93a1-4b6d-8a55-1f2e3d4c5b6a.ref.wav'
/**
 * The cut file lies beside the clip under a random id, so only the shape of its path can be
 * compared.
 */
const VOICE_FILE = expect.stringMatching(/^\/project\/voices\/samples\/[0-9a-f-]{36}\.voice\.wav$/)

const voice = (id: string, more: Partial<CloudVoiceRecord> = {}): CloudVoiceRecord => ({
  ...{ id, name: id, createdAt: '', refAudioKey: `${id}.wav`, previewUrl: '', sizeBytes: 1 },
  ...more,
})

/** What the service keeps, and what it was asked for. */
let voices: CloudVoiceRecord[]
let asked: string[]
let service: Awaited<ReturnType<typeof signIn>>
const trash = vi.fn(async (_path: string) => {})

/** Answers all requests of a path in place of the service. */
function answerAll(path: string, answer: (request: Request) => object | Promise<object>) {
  service.answerNext(path, async (request) => {
    // Registered again before the answer is given, so that the next request of the same path finds
    // one too.
    answerAll(path, answer)
    return Response.json(await answer(request))
  })
}

beforeEach(async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.clearAllMocks()
  vi.spyOn(api.fs, 'trash').mockImplementation(trash)
  vi.spyOn(api.fs, 'exists').mockResolvedValue(true)
  vi.spyOn(api.fs, 'stat').mockResolvedValue({ size: 1, mtime: 0, isDirectory: false })
  localStorage.clear()
  chosen.set({ ...DEFAULT_VOICE_SOURCE, sourceType: 'upload' })
  pickedRecording.set(null)
  isOnScreen.set(true)
  voices = [voice('lan'), voice('minh')]
  asked = []
  // answerAll registers on service, so signing in comes before the answers below.
  service = await signIn()
  answerAll(`${LIBRARY}/uploads/presign`, () => {
    asked.push('presign')
    return { uploadUrl: 'https://example.com/put', key: 'k1' }
  })
  // One path serves both the list and the saving of a voice. A saved voice goes first under the id
  // 'new', which is also where the hook puts it, so listing again doesn't move it.
  answerAll(LIBRARY, async (request) => {
    if (request.method === 'GET') return { voices }
    const { name, ...body } = await request.json()
    asked.push(`register ${name}`)
    voices = [voice('new', { name, ...body }), ...voices]
    return voices[0] ?? {}
  })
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

/** Belongs to the project, not to the screen. */
const chosen = createAtom<VoiceSource>(DEFAULT_VOICE_SOURCE)
/**
 * Takes a value or a function of the last value, like the setter of useState that the form type
 * asks for.
 */
const setCloneSource = (change: SetStateAction<VoiceSource>) =>
  chosen.set((last) => (typeof change === 'function' ? change(last) : change))
const pickedRecording = createAtom<PickedRecording | null>(null)
const isOnScreen = createAtom(true)

function useForm() {
  const [localError, setLocalError] = useState<string | null>(null)
  const source = useAtom(chosen)
  const form = { projectDir: '/project', pickedRecording, setCloneSource, setLocalError }
  return { ...useUserVoices(form), localError, source, setCloneSource }
}

async function openForm(shown = ['lan', 'minh']) {
  // Without retries a failed list is an error at once; by default the query would first wait
  // through several tries.
  const client = new QueryClient({ defaultOptions: { queries: { retry: false } } })
  // The client is made outside the wrapper, so the loaded voices outlive the children when
  // isOnScreen goes off.
  const form = await renderHook(useForm, ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={client}>{useAtom(isOnScreen) && children}</QueryClientProvider>
  ))
  const names = () => form.current.userVoices.map(({ name }) => name)
  await expect.poll(names).toEqual(shown)
  return { form, names }
}

test('the recording of two jobs is kept as one voice, also if the user leaves', async () => {
  const { form, names } = await openForm()
  act(() => form.current.setCloneSource((source) => ({ ...source, refAudioPath: CLIP })))
  const clip = { audioPath: CLIP, refText: 'chào' }
  // The second call finds the path in beingSaved and returns, so the service sees one presign, one
  // upload and one registration.
  act(() => {
    form.current.saveUploadedVoice(clip)
    form.current.saveUploadedVoice(clip)
  })
  await act(async () => isOnScreen.set(false))
  await act(async () => isOnScreen.set(true))
  await expect.poll(names).toEqual(['Your voice', 'lan', 'minh'])
  expect(asked).toEqual(['presign', 'upload', 'register Your voice'])
  expect(voices[0]).toMatchObject({ refAudioKey: 'k1', refText: 'chào', durationSeconds: 9 })
  const chosen = { sourceType: 'user', userVoiceId: 'new', refAudioKey: 'k1', refText: 'chào' }
  await expect.poll(() => form.current.source).toEqual({ ...DEFAULT_VOICE_SOURCE, ...chosen })
  // The cut file goes as soon as the library has answered, the recording only after its voice is
  // saved.
  await expect.poll(() => trash.mock.calls).toEqual([[VOICE_FILE], [CLIP]])
})

test('a voice that the user chooses meanwhile stays chosen', async () => {
  const { form, names } = await openForm()
  act(() => form.current.setCloneSource((source) => ({ ...source, refAudioPath: CLIP })))
  const chosen = { ...DEFAULT_VOICE_SOURCE, sourceType: 'user', userVoiceId: 'lan' } as const
  // The upload serves as the moment in the middle of the saving at which the user chooses lan.
  // From then on the form's refAudioPath is no longer CLIP, so saveClipAsVoice leaves the source
  // as it is.
  answers['voice:upload_file'] = () => form.current.setCloneSource(chosen)
  await act(() => form.current.saveUploadedVoice({ audioPath: CLIP, refText: '' }))
  await expect.poll(names).toContain('Your voice')
  expect(form.current.source).toEqual(chosen)
})

test('a recording of the user keeps its name, and its place', async () => {
  const { form } = await openForm()
  // A file from outside the project: its name without the extension becomes the voice's name, and
  // the file itself must not be thrown away.
  await act(() => form.current.saveUploadedVoice({ audioPath: '/clips/Lan đọc.m4a', refText: '' }))
  expect(asked).toContain('register Lan đọc')
  expect(trash).not.toHaveBeenCalledWith('/clips/Lan đọc.m4a')
})

test('the voice of a recording that is there already is kept too, with what is heard in it', async () => {
  const { form } = await openForm()
  const recording = { sourcePath: '/project/voices/a.wav', name: 'Mai', refText: '' }
  const keep = () => form.current.saveVoiceFromFile({ ...recording, language: 'en' })
  expect(await act(keep)).toEqual({ status: 'saved' })
  expect(voices[0]).toMatchObject({ name: 'Mai', refText: 'Heard in en', durationSeconds: 9 })
  // saveVoiceFromFile throws away the file that was cut from the recording, and leaves the
  // recording itself alone.
  expect(trash.mock.calls).toEqual([
    [expect.stringMatching(/^\/project\/voices\/[0-9a-f-]{36}\.voice\.wav$/)],
  ])

  // keep runs a second time with the file gone, and answers a message key instead of throwing.
  vi.spyOn(api.fs, 'exists').mockResolvedValue(false)
  const problem = { status: 'error', messageKey: 'voice.errors.audioFileMissing' }
  expect(await act(keep)).toEqual(problem)
})

const refuse = () => Promise.reject(new Error('refused'))
// The first refusal leaves no voice file to send, the second makes addFromClip answer null; both
// ways end in the same message.
test.each<[string, typeof answers]>([
  ['cut', { trim_audio: refuse }],
  ['uploaded', { 'voice:upload_file': refuse }],
])('a recording that cannot be %s stays where it is, and the user is told', async (_, refusal) => {
  const { form } = await openForm()
  Object.assign(answers, refusal)
  await act(() => form.current.saveUploadedVoice({ audioPath: CLIP, refText: '' }))
  expect(form.current.localError).toBe('Your voice could not be saved to the cloud - try again')
  expect(form.current.source.sourceType).toBe('upload')
  expect(trash).not.toHaveBeenCalledWith(CLIP)
})

test('a change shows at once, and goes back when the service refuses it', async () => {
  const { form, names } = await openForm()
  const [lan, minh] = form.current.userVoices
  if (!lan || !minh) throw new Error('The voices are missing')
  // minh is chosen so that its removal has a choice to reset, which the last line looks at.
  act(() => form.current.setCloneSource((source) => ({ ...source, userVoiceId: 'minh' })))
  // Holds the service's answer back until the changed list has been seen, so that the early change
  // and its undoing are checked apart.
  const change = async (id: string, request: () => void, shown: string[]) => {
    let refuse = () => {}
    const refusal = new Promise<Response>((resolve) => {
      refuse = () => resolve(new Response('', { status: 500 }))
    })
    service.answerNext(`${LIBRARY}/${id}`, () => refusal)
    act(request)
    await expect.poll(names).toEqual(shown)
    refuse()
    await expect.poll(names).toEqual(['lan', 'minh'])
  }
  await change('lan', () => form.current.renameUserVoice(lan, ' Lan mới '), ['Lan mới', 'minh'])
  await change('minh', () => form.current.removeUserVoice(minh), ['lan'])
  // removeUserVoice resets the choice without waiting for the service, and a refusal brings back
  // the list entry only.
  expect(form.current.source).toEqual(DEFAULT_VOICE_SOURCE)
})

test('what the service does not take or tell is told to the user', async () => {
  const { form, names } = await openForm()
  const told = vi.spyOn(toast, 'error').mockReturnValue('')
  const [lan, minh] = form.current.userVoices
  if (!lan || !minh) throw new Error('The voices are missing')
  // Goes offline after the list was loaded, so the voices stay known and only the changes fail.
  // The second form below starts offline and knows nothing.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
  act(() => {
    form.current.removeUserVoice(lan)
    form.current.removeUserVoice(minh)
  })
  await expect.poll(() => told.mock.calls).toHaveLength(2)
  expect(names().sort()).toEqual(['lan', 'minh'])
  expect(form.current.reloadUserVoices).toBeUndefined()
  expect(['lan', 'gone'].map(form.current.mayHaveVoice)).toEqual([true, false])

  const { form: later } = await openForm([])
  await expect.poll(() => later.current.reloadUserVoices).toBeTruthy()
  expect(later.current.mayHaveVoice('lan')).toBe(true) // nobody knows that it doesn't exist
})

test('the user sees how far their recording is when they come back from elsewhere', async () => {
  const { form } = await openForm()
  expect(form.current.probe).toBeNull()
  let finish = () => {}
  // The cut stays unfinished until finish is called, which leaves time to go away and come back.
  answers.trim_audio = ({ input: { output_path } }) =>
    new Promise((resolve) => {
      finish = () => resolve({ task_id: '', output_path, success: true, error: null })
    })
  act(() => void form.current.pickAudio('/new.m4a'))
  await act(async () => isOnScreen.set(false))
  await act(async () => isOnScreen.set(true))
  // The state comes from the pickedRecording atom, so the newly mounted hook sees the run that the
  // earlier one began.
  expect(form.current.probe).toEqual({ status: 'probing', path: '/new.m4a' })
  finish()
  const path = expect.stringMatching(/samples.*\.ref\.wav$/)
  const info = { path, sizeBytes: 1, durationSeconds: 9 }
  await expect.poll(() => form.current.probe).toEqual({ status: 'ok', info })
  expect(form.current.source.refAudioPath).toEqual(path)
})

test('the recording that the user is bringing counts, whatever comes before its clip is ready', async () => {
  const { form, names } = await openForm()
  act(() => form.current.setCloneSource((source) => ({ ...source, refAudioPath: CLIP })))
  let finish = () => {}
  const slow = new Promise<void>((resolve) => {
    finish = resolve
  })
  answers.trim_audio = async ({ input: { input_path, output_path } }) => {
    // Only the cut of the new recording waits; the one for the voice being saved goes through.
    if (input_path === '/new.m4a') await slow
    return { task_id: '', output_path, success: true, error: null }
  }
  act(() => void form.current.pickAudio('/new.m4a'))
  // pickAudio has already emptied refAudioPath, so it no longer equals CLIP and the saved voice
  // isn't chosen.
  await act(() => form.current.saveUploadedVoice({ audioPath: CLIP, refText: '' }))
  await expect.poll(names).toContain('Your voice')
  await act(async () => isOnScreen.set(false))
  finish()
  // Read from the atom, because no hook is mounted any more to give the source.
  await expect.poll(() => chosen.get().refAudioPath).toMatch(/samples.*\.ref\.wav$/)
  expect(chosen.get()).toMatchObject({ sourceType: 'upload', userVoiceId: '' })
  expect(chosen.get().refAudioPath).not.toBe(CLIP)
})

test('of two recordings the one that was picked last counts', async () => {
  const { form } = await openForm()
  let finishSlow = () => {}
  const slow = new Promise<void>((resolve) => {
    finishSlow = resolve
  })
  const cut: string[] = []
  answers.trim_audio = async ({ input: { input_path, output_path } }) => {
    if (input_path === '/slow.m4a') await slow
    // Written down in the order in which the cuts finish, so cut[0] is the fast one, which was
    // picked last.
    cut.push(output_path)
    return { task_id: '', output_path, success: true, error: null }
  }
  act(() => void form.current.pickAudio('/slow.m4a'))
  act(() => void form.current.pickAudio('/fast.m4a'))
  expect(form.current.probe).toEqual({ status: 'probing', path: '/fast.m4a' })
  await expect.poll(() => form.current.probe?.status).toBe('ok')
  finishSlow()
  // Both clips were looked at, so the second one would be in the form by now.
  await expect.poll(() => vi.mocked(api.fs.stat).mock.calls).toHaveLength(2)
  await act(async () => {})
  expect(form.current.source).toMatchObject({ refAudioPath: cut[0], refText: 'heard in vi' })
})

test('another language brings its own text, unless the user has written one', async () => {
  const { form } = await openForm()
  // prepare empties refAudioPath at its start, so a filled path means that the latest run got to
  // its end.
  const isReady = () => !form.current.refClip.analyzing && form.current.source.refAudioPath
  answers['stt:knows_words'] = ({ language }) => language === 'en'
  await act(() => form.current.pickAudio('/a.m4a'))
  await expect.poll(isReady).toBeTruthy()
  const { refAudioPath: first, refText: nothing } = form.current.source
  expect([nothing, form.current.refClip.knowsWords]).toEqual(['', false])

  act(() => form.current.refClip.onLanguageChange('en'))
  await expect.poll(() => form.current.source.refText).toBe('Heard in en')
  expect(form.current.refClip.knowsWords).toBe(true)
  // The clip cut for the first language is thrown away once the second has taken its place.
  expect(trash.mock.calls).toEqual([[first]])

  const refText = 'What I said'
  // This differs from the 'Heard in en' that was filled in, so fillIn takes it for typed text and
  // keeps it.
  act(() => form.current.setCloneSource((source) => ({ ...source, refText })))
  act(() => form.current.refClip.onLanguageChange('vi'))
  await expect.poll(isReady).toBeTruthy()
  expect(form.current.source.refText).toBe(refText)
})
