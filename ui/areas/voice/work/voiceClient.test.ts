/*
 * Runs the voice requests against the service that signIn sets up anew before each test, with a
 * balance of 12. A test that needs a particular answer sets it for one path with answerNext, then
 * looks at the value that comes back, since these requests answer with an error object instead of
 * rejecting. The spy on the log is shared by the whole file and emptied before each test, so a
 * count of its lines holds for one test. Bodies and types of content are checked without any
 * request.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { signIn } from '../../../testing/signIn'
import {
  audioMimeFor,
  buildVoiceSubmitBody,
  fetchVoiceCredits,
  fetchVoiceJob,
  fetchVoiceTemplates,
  presignVoiceRef,
  submitJob,
  submitVoiceBatch,
  uploadVoiceRef,
} from './voiceClient'

/**
 * Keeps expected failures out of the output. The mockClear before each test forgets the calls but
 * leaves this silence in force.
 */
const log = vi.spyOn(console, 'error').mockReturnValue()

let service: Awaited<ReturnType<typeof signIn>>
beforeEach(async () => {
  log.mockClear()
  service = await signIn({ voiceCredits: 12 })
})

/**
 * Never aborts, as nobody holds its controller.
 */
const notCancelled = new AbortController().signal

test('every operation gets from the service what it reads', async () => {
  expect(await fetchVoiceCredits()).toMatchObject({ balance: 12 })
  const answer = await fetchVoiceTemplates()
  // A failure has no templates, so it ends here as an undefined name and fails the next line.
  const [template] = 'templates' in answer ? answer.templates : []
  expect(template?.name).toMatch(/./)
  const upload = { key: 'k1', uploadUrl: 'https://example.com/k1' }
  service.answerNext('/server/voice/uploads/presign', () => Response.json(upload))
  expect(await presignVoiceRef({ filename: 'a.aac' })).toMatchObject({ key: expect.any(String) })

  const submitted = await submitJob({
    kind: 'clone',
    text: 'xin chào',
    templateId: template?.id ?? '',
  })
  const jobId = 'jobId' in submitted ? submitted.jobId : ''
  // The 8 characters of this text and twice 2 in the batch below come to 12, just the balance.
  expect(await fetchVoiceJob(jobId)).toMatchObject({ id: jobId, kind: 'clone', charCount: 8 })

  // The slash and the question mark would change the path of the job if fetchVoiceJob didn't
  // encode them, as a%2Fb%3F.
  const items = ['a/b?', 'c'].map((id) => ({ id, text: 'dạ' }))
  await submitVoiceBatch({ kind: 'design', instruct: 'male', items }, notCancelled)
  expect(await fetchVoiceJob('a/b?')).toMatchObject({ id: 'a/b?', kind: 'design', charCount: 2 })
  expect(log).not.toHaveBeenCalled()
})

test('more than the balance is refused', async () => {
  // These are 13 characters, one more than the balance.
  const text = 'dài hơn số dư'
  const failure = { _tag: 'VoiceHttpError', status: 402, body: 'Insufficient credits' }
  expect(await submitJob({ kind: 'design', text, instruct: '' })).toMatchObject(failure)
})

// With an empty body the status text becomes the message. The last three answers are ok by their
// status and fail only when they are read.
test.each([
  [
    () => new Response('', { status: 403, statusText: 'Forbidden' }),
    'VoiceUnauthorized',
    'Forbidden',
  ],
  [() => new Response('', { status: 500, statusText: 'Broken' }), 'VoiceHttpError', '500 Broken'],
  [() => Promise.reject(new TypeError('offline')), 'VoiceNetworkError', 'offline'],
  [() => new Response('<p>WiFi</p>'), 'VoiceNetworkError', expect.stringMatching('JSON')],
  [() => Response.json({ balance: null }), 'VoiceNetworkError', expect.any(String)],
  [() => Response.json(null), 'VoiceNetworkError', expect.any(String)],
])('the answer of %s is a %s, and leaves one line in the log', async (answer, name, message) => {
  service.answerNext('/server/voice/credits', answer)
  expect(await fetchVoiceCredits()).toMatchObject({ name, message })
  // A refusal is logged in refusalOf and returned, not thrown, so the catch in voiceRequest
  // doesn't log it again.
  expect(log).toHaveBeenCalledOnce()
})

test('a recording that is not uploaded is a failure, not a rejection', async () => {
  const cause = new Error('no such file')
  const invoke = vi.fn(() => Promise.reject(cause))
  vi.stubGlobal('api', { invoke })
  const upload = { url: 'https://example.com/', filePath: '/a.wav', contentType: 'audio/wav' }
  expect(await uploadVoiceRef(upload)).toMatchObject({ _tag: 'VoiceNetworkError', cause })
  expect(invoke).toHaveBeenCalledWith('voice:upload_file', upload)
})

test('a sample voice is sent without the recording that was chosen before it', () => {
  const form = {
    kind: 'clone',
    text: 'chào',
    refAudioPath: '/a.wav',
    refText: 'à',
    speed: 1.5,
  } as const
  const bodyOf = (pendingForm: Parameters<typeof buildVoiceSubmitBody>[0]['pendingForm']) =>
    JSON.parse(JSON.stringify(buildVoiceSubmitBody({ pendingForm, refAudioKey: 'k' })))
  const [text, speed] = ['chào', 1.5]
  // The key is passed here too, but a templateId wins over it, and refText goes with the
  // recording.
  expect(bodyOf({ ...form, templateId: 't' })).toEqual({
    kind: 'clone',
    text,
    speed,
    templateId: 't',
  })
  expect(bodyOf(form)).toEqual({ kind: 'clone', text, speed, refAudioKey: 'k', refText: 'à' })
})

test.each([
  ['C:\\clips\\Sample.WAV', 'audio/wav'],
  ['/clips/a.m4a', 'audio/mp4'],
  ['/clips/a.aac', undefined],
])('%s is uploaded as %s', (path, mime) => expect(audioMimeFor(path)).toBe(mime))

test('only what would be paid twice is waited for as long as it takes', async () => {
  // Each time limit has run out from the start, so an aborted signal shows that the request has
  // one. submitJob brings a signal without a limit, and a batch joins its limit with the caller's
  // signal.
  vi.spyOn(AbortSignal, 'timeout').mockReturnValue(AbortSignal.abort())
  const isGivenUp = async (request: Promise<unknown>) => {
    await request
    return vi.mocked(fetch).mock.lastCall?.[1]?.signal?.aborted
  }
  const voice = { kind: 'design', instruct: 'Female' } as const
  expect(await isGivenUp(fetchVoiceCredits())).toBe(true)
  expect(await isGivenUp(submitJob({ ...voice, text: 'chào' }))).toBe(false)
  expect(await isGivenUp(submitVoiceBatch({ ...voice, items: [] }, notCancelled))).toBe(true)
})
