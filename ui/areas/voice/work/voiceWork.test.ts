/*
 * Runs a project's voice work from request to saved file against a stubbed host and a signed-in
 * service whose answers are queued beforehand. A test prepares answers, sends `SUBMIT` or writes a
 * job into the list, moves the fake clock by one asking interval, and polls until the list, the
 * machine or the host shows the outcome. The list of jobs links the parts: the asking rounds write
 * to it, and the machine follows what it says. An answer has to be queued before the round that
 * consumes it. Clearing the storage and taking a new project id over the same folder plays a
 * crash.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { VoiceJobRecord } from '../../../../common/voice'
import { checkSession } from '../../../online/account'
import { hearMade } from '../../../project/madeFiles'
import { signIn } from '../../../testing/signIn'
import { stubVoiceHost } from '../../../testing/voiceHost'
import type { VoiceSubmitForm } from './voiceClient'
import type { VoiceJob } from './voiceJob'
import { readVoiceJobs, removeVoiceJob, upsertVoiceJob } from './voiceJobs'
import { ASK_EVERY_MS } from './voiceSync'
import { voiceWork } from './voiceWork'

const DESIGN: VoiceSubmitForm = { kind: 'design', text: 'xin chào', instruct: 'Female' }
const LINK = 'https://files.example.com/j1'

let host: ReturnType<typeof stubVoiceHost>
let service: Awaited<ReturnType<typeof signIn>>
/** Each test has its own, for what was read stays in memory. */
let id: string
beforeEach(async () => {
  // Just the timers are faked, so asking rounds run when a test advances the clock, while dates
  // and promises go on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  localStorage.clear()
  id = crypto.randomUUID()
  host = stubVoiceHost()
  service = await signIn()
})

const downloads = () => host.requests('voice:download_file')

async function open() {
  const work = await voiceWork.start({ id, dir: '/shop' })
  // Some tests stop the work themselves as well, so `stop` has to bear a second call.
  onTestFinished(work.stop)
  return work
}

const job = (): VoiceJob | undefined => readVoiceJobs(id)[0]

/** The service answers the next question about this job; any other finds that it doesn't exist. */
const willTell = (told: Partial<VoiceJobRecord> | Response, jobId = 'j1') =>
  service.answerNext(`/server/voice/jobs/${jobId}`, () => {
    // A `Response` goes out untouched, which is how a test plays an HTTP error; anything else is
    // filled up to a whole record.
    if (told instanceof Response) return told
    const times = { createdAt: '', updatedAt: '' }
    // `told` is spread last so that a test can override the defaults, such as `createdAt`. The 8
    // is the length of "xin chào", the text of `DESIGN`.
    return Response.json({ id: jobId, kind: 'design', charCount: 8, ...times, ...told })
  })

/**
 * Fires the interval once but doesn't promise that the answer has been worked in, hence the
 * polling after it.
 */
const nextRound = () => vi.advanceTimersByTimeAsync(ASK_EVERY_MS)

/** With a voice that the service has just accepted. */
async function openWithJob() {
  const work = await open()
  service.answerNext('/server/voice/design', () => Response.json({ jobId: 'j1', queuePosition: 2 }))
  work.voiceRef.send({ type: 'SUBMIT', form: DESIGN })
  // The machine goes through `choosing` to `submitting` within `send`, so this holds before the
  // service has answered.
  expect(work.phase.get()).toBe('busy')
  await expect.poll(() => job()?.status).toBe('queued')
  return work
}

test('a voice is asked for by one request at a time, and fetched once', async () => {
  const made = vi.fn()
  onTestFinished(hearMade(made))
  const { voiceRef, phase } = await openWithJob()
  willTell({ status: 'processing' })
  await nextRound()
  await expect.poll(() => job()?.status).toBe('processing')
  expect([phase.get(), voiceRef.getSnapshot().hasTag('busy')]).toEqual(['awaiting', true])

  // With the download held, the job stays in `inHand`. The next round then passes over it, and a
  // second download would show up in the list compared below.
  const finish = host.holdDownloads()
  willTell({ status: 'completed', downloadUrl: LINK })
  await nextRound()
  await expect.poll(downloads).toHaveLength(1)
  await nextRound()
  finish()
  const savePath = '/shop/voices/voice_j1.wav'
  await expect.poll(() => job()?.localPath).toBe(savePath)
  // One more round after the file is saved proves that a job with its `localPath` isn't fetched
  // again.
  await nextRound()
  expect(downloads()).toEqual([{ url: LINK, savePath }])
  expect([phase.get(), voiceRef.getSnapshot().value]).toEqual(['idle', { resting: 'done' }])
  // One call, with one argument, which is a list of one path.
  expect(made.mock.calls).toEqual([[[savePath]]])
})

test('a recording is uploaded before its voice is asked for', async () => {
  const order: unknown[] = []
  const note = (path: string, answer: object) =>
    service.answerNext(`/server/voice/${path}`, async (request) => {
      order.push([path, await request.json()])
      return Response.json(answer)
    })
  note('uploads/presign', { key: 'k1', uploadUrl: 'https://files.example.com/k1' })
  note('clone', { jobId: 'j1' })
  // The file has to exist on the host, or the upload ends with `audioFileMissing` before anything
  // is sent.
  host.files.add('C:\\clips\\Sample.WAV')
  const { voiceRef } = await open()
  const form = { kind: 'clone', text: 'chào', refAudioPath: 'C:\\clips\\Sample.WAV' } as const
  voiceRef.send({ type: 'SUBMIT', form })
  // A design would be at `submitting` here; a clone with a recording of its own stops first to get
  // its key.
  expect(voiceRef.getSnapshot().value).toEqual({ sending: 'uploadingRef' })
  await expect.poll(() => job()?.id).toBe('j1')
  // `k1` travels from the presign answer through the machine's `refAudioKey` into the clone
  // request, which carries no path of this computer.
  expect(order).toEqual([
    ['uploads/presign', { filename: 'Sample.WAV', contentType: 'audio/wav' }],
    ['clone', { text: 'chào', refAudioKey: 'k1' }],
  ])
})

// Missing credits are told by the words in the body, and a 500 without them falls back to the
// usual problem of the step that failed. The missing file fails although its presign answer would
// be a 200.
test.each([
  [DESIGN, 'design', 402, 'Insufficient credits', 'voice.insufficientCredits'],
  [DESIGN, 'design', 403, '', 'voice.errors.sessionExpired'],
  [DESIGN, 'design', 500, '', 'voice.errors.submitFailed'],
  [
    { kind: 'clone', text: 'a', refAudioPath: '/gone.wav' },
    ...(['uploads/presign', 200, '', 'voice.errors.audioFileMissing'] as const),
  ],
  [
    { kind: 'clone', text: 'a', refAudioPath: '/shop' },
    ...(['uploads/presign', 500, '', 'voice.errors.presignFailed'] as const),
  ],
] as const)(
  'what is not sent says why, and leaves no job: %o',
  async (form, path, status, body, problem) => {
    service.answerNext(`/server/voice/${path}`, () => new Response(body, { status }))
    const { voiceRef, phase } = await open()
    voiceRef.send({ type: 'SUBMIT', form })
    await expect.poll(() => voiceRef.getSnapshot().context.problem).toBe(problem)
    // `accepted` throws before `addVoiceJobs` is reached, so a refused request can't leave a job
    // behind.
    expect([job(), phase.get(), voiceRef.getSnapshot().hasTag('failed')]).toEqual([
      undefined,
      'idle',
      true,
    ])
  },
)

test('a voice arrives although the connection was lost for long, and is paid for once', async () => {
  const { voiceRef } = await openWithJob()
  // Five rounds of 3000 ms make up the 15000 ms of `fiveAnswers`. None of these answers changes
  // the job, a 401 included, so nothing restarts that delay and the machine falls silent.
  for (const status of [500, 401, 500, 500, 500]) {
    willTell(new Response('', { status }))
    await nextRound()
  }
  const isLost = () => voiceRef.getSnapshot().matches({ polling: 'silent' })
  await expect.poll(isLost).toBe(true)
  expect(job()?.status).toBe('queued')
  // `polling` has no transition for `SUBMIT`, so this is ignored. Were it taken, a second voice
  // would be asked for and paid.
  voiceRef.send({ type: 'SUBMIT', form: DESIGN })
  willTell({ status: 'completed', downloadUrl: LINK })
  await nextRound()
  await expect.poll(() => voiceRef.getSnapshot().value).toEqual({ resting: 'done' })
  await expect.poll(() => job()?.localPath).toBeTruthy()
  expect(readVoiceJobs(id)).toHaveLength(1)
})

test.each([
  ['the service does not know it', new Response('', { status: 404 })],
  ['the service says so', { status: 'failed', errorMessage: 'Too loud' } as const],
])('a voice has failed when %s', async (_, told) => {
  const { voiceRef, phase } = await openWithJob()
  willTell(told)
  await nextRound()
  await expect.poll(() => voiceRef.getSnapshot().value).toEqual({ resting: 'failed' })
  expect([job()?.status, phase.get()]).toEqual(['failed', 'idle'])
})

test('a deleted voice stays deleted, and leaves no file', async () => {
  const { voiceRef } = await openWithJob()
  const finish = host.holdDownloads()
  willTell({ status: 'completed', downloadUrl: LINK })
  await nextRound()
  // The download must be under way before the job is removed, or there would be no file to throw
  // away.
  await expect.poll(downloads).toHaveLength(1)
  removeVoiceJob(id, 'j1')
  finish()
  await expect
    .poll(() => host.asked.mock.lastCall)
    .toEqual(['fs:trash', '/shop/voices/voice_j1.wav'])
  expect(readVoiceJobs(id)).toEqual([])

  service.answerNext('/server/voice/design', () => Response.json({ jobId: 'j2' }))
  voiceRef.send({ type: 'SUBMIT', form: DESIGN })
  await expect.poll(() => job()?.id).toBe('j2')
  removeVoiceJob(id, 'j2')
  expect(voiceRef.getSnapshot().value).toEqual({ resting: 'idle' }) // the next one can be sent
})

test('the voices of another user wait until they are signed in again', async () => {
  const signInAs = (id: string) => {
    service.answerNext('/server/auth/get-session', () => Response.json({ user: { id } }))
    return checkSession()
  }
  await signInAs('lan')
  const { stop } = await openWithJob()
  // Ends the first round of asking, so that what follows comes from the work opened for the other
  // user.
  stop()
  await signInAs('minh')
  const work = await open()
  await nextRound()
  // The job stays queued in the list, but `isAwaited` leaves out the jobs of others, so nothing is
  // asked and the phase is idle.
  expect([job()?.status, work.phase.get()]).toEqual(['queued', 'idle'])
  work.stop()

  await signInAs('lan')
  willTell({ status: 'completed', downloadUrl: LINK })
  // No clock is moved here, because following begins with a round of its own.
  await open()
  await expect.poll(() => job()?.localPath).toBeTruthy()
})

/**
 * The name and reason are put on the error because `fetchFile` tells an ended link from other
 * failures by them.
 */
const fails = (name: string, reason?: string) => () => {
  throw Object.assign(new Error(), { name, reason })
}

/** Opens the project with a voice that was made long ago. */
function openWithFinished(more: Partial<VoiceJob> = {}) {
  const made = { kind: 'design', status: 'completed', charCount: 8, downloadUrl: LINK } as const
  // Written before opening, so the first round finds it. As it is completed already, its file is
  // fetched without asking the service how far it is.
  upsertVoiceJob(id, { id: 'j1', createdAt: '', updatedAt: '', ...made, ...more })
  return open()
}

test.each([
  ['is renewed', { status: 'completed', downloadUrl: 'new' }, { localPath: expect.any(String) }],
  ['is refused again', { status: 'completed', downloadUrl: LINK }, { downloadExpired: true }],
  ['belongs to a voice that is gone', new Response('', { status: 404 }), { downloadExpired: true }],
] as const)('a link that ran out %s', async (_, told, outcome) => {
  const refuse = fails('VoiceDownloadError', 'linkEnded')
  // Refuses the old link alone: "new" gets through, while the same link given again is refused a
  // second time and counts as expired.
  host.download = (url) => url === LINK && refuse()
  willTell(told)
  const { phase } = await openWithFinished()
  // The status stays completed even after a 404, since a failed renewal sets just
  // `downloadExpired`.
  await expect.poll(job).toMatchObject({ status: 'completed', ...outcome })
  expect(phase.get()).toBe('idle')
})

test('a voice that can not be saved yet is tried again, and reported once', async () => {
  host.download = fails('IoError', 'DISK_FULL')
  const { phase } = await openWithFinished()
  await expect.poll(job).toMatchObject({ downloadFailed: true, downloadProblem: 'DISK_FULL' })
  await nextRound()
  await expect.poll(downloads).toHaveLength(2)
  expect(phase.get()).toBe('awaiting')
  host.download = () => {}
  await nextRound()
  await expect.poll(job).toMatchObject({ downloadFailed: false, localPath: expect.any(String) })
  // Both rounds may fail, but `downloadFailed` is set after the first, and that keeps later
  // failures from being reported.
  expect(host.asked.mock.calls.filter(([channel]) => channel === 'telemetry:error')).toHaveLength(1)
})

test('whoever comes back sees only voices whose files are there', async () => {
  const localPath = '/shop/voices/a.wav'
  host.files.add(localPath)
  await openWithFinished({ localPath })
  expect(readVoiceJobs(id)).toHaveLength(1)
  host.files.delete(localPath)
  // Missing files are looked for on focus, not in the asking rounds, so the clock needn't move.
  dispatchEvent(new Event('focus'))
  await expect.poll(() => readVoiceJobs(id)).toEqual([])
})

test('after a crash every voice under way arrives once, also one that the page has forgotten', async () => {
  const { stop } = await open()
  // Ten are more than the four handled at once, so the rest must be taken from the shared queue.
  // Single digits keep the sorted links in the order of `ids`.
  const ids = Array.from({ length: 10 }, (_, index) => `j${index}`)
  for (const jobId of ids) {
    const fields = { kind: 'design', status: 'queued', charCount: 8 } as const
    upsertVoiceJob(id, { id: jobId, createdAt: '', updatedAt: '', ...fields })
  }
  stop()
  localStorage.clear()
  id = crypto.randomUUID() // whose list isn't in memory
  // Each link is the job's own id, which lets the downloads be compared with `ids` directly.
  for (const jobId of ids) willTell({ status: 'completed', downloadUrl: jobId }, jobId)
  const { phase } = await open()
  await expect.poll(phase.get).toBe('idle')
  await nextRound()
  expect(
    downloads()
      .map(({ url }) => url)
      .sort(),
  ).toEqual(ids)
  expect(readVoiceJobs(id).every(({ localPath }) => localPath)).toBe(true)
})

test('a crash loses no voice that is made and not fetched yet', async () => {
  host.download = fails('IoError', 'DISK_FULL')
  await openWithJob()
  willTell({ status: 'completed', downloadUrl: LINK })
  await nextRound()
  await expect.poll(job).toMatchObject({ downloadFailed: true })

  localStorage.clear()
  id = crypto.randomUUID() // whose list isn't in memory
  host.download = () => {}
  willTell({ status: 'completed', downloadUrl: LINK })
  await open()
  await expect.poll(() => job()?.localPath).toBeTruthy()
  await expect.poll(() => host.drafts.get('voices')).toContain('/shop/voices/voice_j1.wav')
})

test('a sound in the folder that no list knows is a voice of the project, and not paid again', async () => {
  // Three of the four names become voices; "a - Copy" does not.
  for (const name of ['a', 'b', 'c', 'a - Copy']) host.files.add(`/shop/voices/voice_${name}.wav`)
  localStorage.setItem(`quorvane:voice-jobs-deleted:${id}`, '["c"]') // while its folder was away
  // Without its last space the first text has the 8 characters that the service counts for a. The
  // second has 13 against 8, and its box is expected to be still pending.
  const boxes = [
    { id: '1', text: 'xin chào ', jobId: 'a' },
    { id: '2', text: 'changed since', jobId: 'b' },
  ]
  host.drafts.set('voice-batch', JSON.stringify({ boxes: { open: boxes } }))
  // Nothing is told of c, so the service doesn't know it, yet it stays in the list with a
  // `charCount` of 0.
  for (const jobId of ['a', 'b']) willTell({ status: 'completed', createdAt: '2020' }, jobId)
  const { state } = await open()
  expect(readVoiceJobs(id)).toHaveLength(3) // before the service has said anything
  await expect.poll(() => state.get().batch.summary.pending).toMatchObject([{ boxId: '2' }])
  const found = { kind: 'design', charCount: 8, createdAt: '2020' }
  expect(readVoiceJobs(id).map(({ id, localPath }) => [id, localPath])).toEqual(
    ['c', 'b', 'a'].map((name) => [name, `/shop/voices/voice_${name}.wav`]),
  )
  expect(readVoiceJobs(id)).toMatchObject([{ charCount: 0 }, found, { ...found, text: 'xin chào' }])
})
