/*
 * Runs whole batches of voices through the project's work, with a stubbed host and service, and
 * checks what was sent, what was saved and what the screen would show. Most tests go the same way:
 * the service's answers are queued, the project is opened, texts are written into the boxes, and
 * the batch is submitted. The rendered hook then gives the resulting state. Closing the project
 * and opening it again stands for a restart, since the saved draft and the jobs outlive the
 * running work. The last test needs none of this and calls the summary directly.
 */
import { act } from 'react'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { queryClient } from '../../../client/queryClient'
import { keepWorking, startWork, workIn } from '../../../project/work'
import { renderHook } from '../../../testing/render'
import { signIn } from '../../../testing/signIn'
import { stubVoiceHost } from '../../../testing/voiceHost'
import { summarizeVoiceBatch } from './summarizeVoiceBatch'
import { useProjectVoices } from './useProjectVoices'
import type { VoiceActions } from './voiceActions'
import type { VoiceSection } from './voiceBatch'
import { voiceCreditsQuery } from './voiceCredits'
import type { VoiceJob } from './voiceJob'
import { readVoiceJobs, upsertVoiceJob } from './voiceJobs'
import { DEFAULT_VOICE_SOURCE } from './voiceSource'
import { voiceWork } from './voiceWork'

/**
 * Mocks are moved above the imports, so the function must be hoisted too, or the factory below
 * would use it before it exists.
 */
const { keepRecording } = vi.hoisted(() => ({ keepRecording: vi.fn() }))
// This replaces the whole module, and only with what sending a batch needs. A test that calls
// handleKeepVoice would have to add keepDesigned here.
vi.mock('./recording/keepVoice', () => ({ keepRecording }))

let host: ReturnType<typeof stubVoiceHost>
let service: Awaited<ReturnType<typeof signIn>>
let project: { id: string; dir: string }
// Jobs are looked up by project id, so a new id for each test keeps one from seeing another's
// voices. The folder stays the same because open() finds the work by it.
beforeEach(async () => {
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  localStorage.clear()
  queryClient.clear()
  keepRecording.mockClear()
  project = { id: crypto.randomUUID(), dir: '/shop' }
  host = stubVoiceHost()
  service = await signIn()
})

/** As after a start of the application. */
async function open() {
  // The work is closed when the test ends, even if an expectation fails. A test that closes it
  // earlier to play a restart has close called twice.
  const close = keepWorking(await startWork([voiceWork], project), () => {})
  onTestFinished(close)
  const actions = workIn('/shop', voiceWork)?.actions as VoiceActions
  // A designed voice needs no recording, so a batch can go out without a file or an upload. The
  // same design is chosen at each start, which leaves a repeated batch unchanged after a restart.
  actions.handleSettingsChange({ mode: 'design', design: { gender: 'female', age: '', pitch: '' } })
  const batch = await renderHook(() => useProjectVoices().state.batch)
  return {
    batch,
    close,
    actions,
    async write(texts: Partial<Record<VoiceSection, string>>) {
      for (const [section, text] of Object.entries(texts)) {
        // Only the first box of a section is written to, which is enough because each section has
        // at least one.
        const box = batch.current.boxes[section as VoiceSection][0]
        await act(async () => actions.handleBoxText(box?.id ?? '', text))
      }
    },
    async submit() {
      // The promise is dropped on purpose: act returns while the batch may still be under way, and
      // the poll below waits for its end.
      await act(async () => void actions.handleSubmitBatch())
      await expect.poll(() => batch.current.submitting).toBe(false)
    },
  }
}

/** What the service was sent, and what of it the disk had by then. */
function hearBatches(...answers: (() => Response | Promise<Response>)[]) {
  const heard: { ids: string[]; texts: string[] }[] = []
  for (const answer of answers) {
    service.answerNext('/server/voice/batch', async (request) => {
      const { items } = (await request.json()) as { items: { id: string; text: string }[] }
      // Read while the request is being handled, so this is the draft as it was before any answer.
      // An id that was not yet saved is left out of ids, and the comparisons in the tests then
      // fail.
      const saved = host.drafts.get('voice-batch') ?? ''
      heard.push({
        ids: items.map(({ id }) => id).filter((id) => saved.includes(id)),
        texts: items.map(({ text }) => text),
      })
      // The batch is noted before the answer is made, so one whose answer is lost counts as heard
      // too.
      return answer()
    })
  }
  return heard
}
const accepts = () => Response.json({})
/** The service takes the batch and is paid for it, but its answer never arrives. */
const getsLost = () => {
  // With nothing left to spend, a repeat can only go out if the batch is not charged to the user
  // again.
  service.state.voiceCredits = 0
  return Promise.reject(new TypeError('offline'))
}

test('a batch whose answer is lost is sent again with the same ids, also after a restart', async () => {
  const heard = hearBatches(getsLost, getsLost, accepts, accepts)
  service.state.voiceCredits = 12
  const first = await open()
  // The two texts cost 4 and 8 without the outer space, exactly the 12 credits there are. The
  // blank body is not sent.
  await first.write({ open: 'chào ', body: ' ', end: 'mua ngay' })
  await first.submit()
  expect(first.batch.current.errorKey).toBe('voice.errors.submitFailed')
  await first.submit()
  first.close()

  const { batch, write, submit } = await open()
  // The credits are at 0 by now, yet nothing is missing, because the unanswered batch is still
  // known from the saved draft.
  expect(batch.current).toMatchObject({ missing: 0, canSubmit: true })
  await submit()
  expect(heard[0]).toEqual({
    ids: [expect.any(String), expect.any(String)],
    texts: ['chào', 'mua ngay'],
  })
  expect([heard[1], heard[2]]).toEqual([heard[0], heard[0]])
  expect(readVoiceJobs(project.id)).toMatchObject([
    { id: heard[0]?.ids[0], text: 'chào', section: 'open', charCount: 4, status: 'queued' },
    { id: heard[0]?.ids[1], text: 'mua ngay', section: 'end' },
  ])
  expect(batch.current).toMatchObject({ summary: { pending: [], running: 2 }, errorKey: null })

  // The new text has 8 characters and the credits are 0, so 8 are missing. The end box has its job
  // and adds nothing.
  await write({ open: 'xin chào' })
  await expect.poll(() => batch.current).toMatchObject({ missing: 8, canSubmit: false })
  service.state.voiceCredits = 8
  await act(() => queryClient.invalidateQueries(voiceCreditsQuery))
  await submit()
  expect(heard[3]?.texts).toEqual(['xin chào'])
  // Changed words need a new id, since the service makes no second voice for one that it knows.
  expect(heard[0]?.ids).not.toContain(heard[3]?.ids[0])
})

test('a batch that is never answered can be cancelled, and costs nothing when it is sent again', async () => {
  const heard = hearBatches(() => new Promise(() => {}), accepts)
  const { batch, actions, write, submit } = await open()
  await write({ open: 'chào' })
  // submit() would wait here for an end that comes only with the cancelling.
  await act(async () => void actions.handleSubmitBatch())
  // Cancelling waits until the service has the request, so that it is a batch under way that is
  // aborted.
  await expect.poll(() => heard).toHaveLength(1)
  await act(async () => actions.handleCancelBatch())
  expect(batch.current).toMatchObject({ submitting: false, errorKey: null, canSubmit: true })
  await submit()
  expect(heard[1]).toEqual(heard[0])
  expect(batch.current.summary).toMatchObject({ pending: [], running: 1 })
})

test('a batch that was accepted as the application ended is known after the next start', async () => {
  const heard = hearBatches(getsLost)
  const { write, submit, close } = await open()
  await write({ open: 'chào', end: 'mua' })
  await submit()
  close()
  const [id = ''] = heard[0]?.ids ?? []
  const job = { id, kind: 'design', status: 'queued', charCount: 4, createdAt: '', updatedAt: '' }
  // Only the first id is given an answer here, yet both boxes end up with a job: the batch is
  // accepted as a whole.
  service.answerNext(`/server/voice/jobs/${id}`, () => Response.json(job))
  const { batch } = await open()
  await expect.poll(() => batch.current.summary.pending).toEqual([])
  expect(readVoiceJobs(project.id)).toMatchObject([
    { text: 'chào', section: 'open', kind: 'design' },
    { text: 'mua', section: 'end' },
  ])
})

// Beginning anew empties the boxes but keeps the mode and the last attempt, which is how the paid
// voices are still found.
test.each([
  ['a text was corrected', () => {}],
  ['the user began anew', (actions: VoiceActions) => actions.handleReset()],
])('what was paid for arrives although %s, and is not paid again', async (_, change) => {
  const heard = hearBatches(getsLost, accepts)
  const { batch, actions, write, submit } = await open()
  await write({ open: 'chào', end: 'mua' })
  await submit()
  await act(async () => change(actions))
  await write({ end: 'mua ngay' })

  const [id = ''] = heard[0]?.ids ?? []
  const job = { id, kind: 'design', status: 'queued', charCount: 4, createdAt: '', updatedAt: '' }
  const path = `/server/voice/jobs/${id}`
  // After an error nobody can tell whether the first batch was accepted, so nothing new may be
  // sent: heard stays at one.
  service.answerNext(path, () => new Response('', { status: 500 }))
  await submit()
  expect([heard.length, batch.current.errorKey]).toEqual([1, 'voice.errors.submitFailed'])

  service.answerNext(path, () => Response.json(job))
  await submit()
  // In the first case "chào" has its job by now; in the second its box is empty. Either way only
  // the new text is left to pay.
  expect(heard[1]?.texts).toEqual(['mua ngay'])
  const read = readVoiceJobs(project.id).map(({ text }) => text)
  expect(read.sort()).toEqual(['chào', 'mua', 'mua ngay'])
})

test('a batch that was too dear tells how much is missing', async () => {
  const tooDear = () => {
    // The id is made during the send, so it can only be taken from the draft, which is saved
    // before the request goes out.
    const [, id] = /"items":\[{[^}]*"id":"([^"]+)"/.exec(host.drafts.get('voice-batch') ?? '') ?? []
    service.answerNext(`/server/voice/jobs/${id}`, () => new Response('', { status: 404 }))
    service.state.voiceCredits = 2
    return new Response('Insufficient credits', { status: 402 })
  }
  hearBatches(tooDear)
  const { batch, write, submit } = await open()
  await write({ open: 'chào' })
  await submit()
  const problem = { errorKey: 'voice.insufficientCredits', missing: 2 }
  // The text costs 4 and 2 credits are left. The credits are fetched again without being awaited
  // by the submit, hence the poll.
  await expect.poll(() => batch.current).toMatchObject(problem)
})

test('nothing is sent before the disk has the ids', async () => {
  const heard = hearBatches(accepts)
  const { batch, write, submit } = await open()
  await write({ body: 'chào' })
  // Saving the draft fails, and with it the send, before the service hears anything. Once saving
  // works again, the same press succeeds.
  const save = vi.spyOn(host.drafts, 'set').mockImplementation(() => {
    throw new Error('The disk is full.')
  })
  await submit()
  expect([heard, batch.current.errorKey]).toEqual([[], 'voice.errors.submitFailed'])
  save.mockRestore()
  await submit()
  expect(heard).toEqual([{ ids: [expect.any(String)], texts: ['chào'] }])
})

test('a recording of the user is kept as a voice once the batch is accepted', async () => {
  const heard = hearBatches(accepts)
  const { batch, actions, write, submit } = await open()
  const source = { ...DEFAULT_VOICE_SOURCE, sourceType: 'upload', refText: ' à ' } as const
  const choose = (refAudioPath: string) =>
    actions.handleSettingsChange({ mode: 'clone', cloneSource: { ...source, refAudioPath } })
  await write({ body: 'chào' })
  await act(async () => choose('/gone.wav'))
  await submit()
  expect(batch.current.errorKey).toBe('voice.errors.audioFileMissing')
  const { settings } = workIn('/shop', voiceWork)?.state.get() ?? {}
  // The source with the missing file is dropped, so the user is back at their own voices and has
  // to choose again before the next submit.
  expect(settings?.cloneSource).toEqual({ ...DEFAULT_VOICE_SOURCE, sourceType: 'user' })
  expect([heard, keepRecording.mock.calls]).toEqual([[], []])

  host.files.add('/a.wav')
  const upload = { key: 'k1', uploadUrl: 'https://files.example.com/k1' }
  service.answerNext('/server/voice/uploads/presign', () => Response.json(upload))
  await act(async () => choose('/a.wav'))
  await submit()
  expect(heard).toHaveLength(1)
  // The text is passed on without the spaces that were typed around it.
  expect(keepRecording.mock.calls).toEqual([[expect.anything(), { path: '/a.wav', text: 'à' }]])
})

test('a voice knows those of the same box that it replaces, whether redone or of another text', async () => {
  const heard = hearBatches(accepts, accepts, accepts)
  const { batch, actions, write, submit } = await open()
  /** Has the box's voice made and fetched. */
  async function make() {
    await submit()
    // Each batch in this test holds one text, so the last id heard is that of the voice just
    // ordered.
    const id = heard.at(-1)?.ids.at(-1) ?? ''
    await act(async () =>
      upsertVoiceJob(project.id, { id, status: 'completed', localPath: `/${id}.wav` }),
    )
    return id
  }
  await write({ open: 'chào' })
  const first = await make()
  // Redoing moves the box's job to its earlier ones, so the second voice knows that it replaces
  // the first.
  await act(async () => actions.handleRedoBox(batch.current.boxes.open[0]?.id ?? ''))
  const second = await make()
  await write({ open: 'xin chào' })
  const third = await make()
  expect(batch.current.summary.readyPaths.open).toEqual([`/${third}.wav`])
  expect(batch.current.summary.earlierFiles).toEqual({
    [`/${third}.wav`]: [`voice_${first}.wav`, `voice_${second}.wav`],
  })
  // Two voices say these words, and the later one is taken. The third joins the earlier ones, and
  // nothing is pending, so going back costs nothing.
  await write({ open: 'chào' }) // the words before were better
  expect(batch.current.summary).toMatchObject({
    pending: [],
    readyPaths: { open: [`/${second}.wav`] },
    earlierFiles: { [`/${second}.wav`]: [`voice_${first}.wav`, `voice_${third}.wav`] },
  })
})

test('a voice that is made again is handed on until the next is there, and can be kept', async () => {
  const heard = hearBatches(accepts, accepts, accepts)
  const { batch, actions, write, submit } = await open()
  const end = async (id: string | undefined, job: Partial<VoiceJob>) =>
    act(async () => upsertVoiceJob(project.id, { id: id ?? '', ...job }))
  await write({ open: 'chào', end: 'mua' })
  await submit()
  for (const id of heard[0]?.ids ?? []) {
    await end(id, { status: 'completed', localPath: `/${id}.wav` })
  }
  const made = batch.current.summary
  expect(Object.values(made.readyPaths).flat()).toHaveLength(2)

  await act(async () => actions.handleRedoAll())
  const { readyPaths } = made
  // Both boxes are pending again, at 4 and 3 credits, but their files stay in use until new ones
  // arrive.
  expect(batch.current.summary).toMatchObject({ readyPaths, redone: 2, credits: 7 })
  await act(async () => actions.handleKeepVoices())
  // Keeping the voices undoes the redo completely, down to the cost.
  expect(batch.current.summary).toEqual(made)

  await act(async () => actions.handleRedoBox(batch.current.boxes.end[0]?.id ?? ''))
  await submit()
  expect(heard[1]?.texts).toEqual(['mua'])
  expect(batch.current.summary).toMatchObject({ readyPaths, running: 1, redone: 0 })
  await end(heard[1]?.ids[0], { status: 'failed' })
  // The failed box is pending again and still has its old file, so it counts as both failed and
  // redone.
  expect(batch.current.summary).toMatchObject({ readyPaths, failed: 1, redone: 1 })
  await act(async () => actions.handleKeepVoices())
  expect(batch.current.summary).toMatchObject({ readyPaths, pending: [], done: 2 })

  await write({ end: 'mua ngay' })
  // The old file says other words, so it is no longer handed on, and the box does not count as
  // redone.
  expect(batch.current.summary).toMatchObject({ readyPaths: { ...readyPaths, end: [] }, redone: 0 })
})

test('there are at most 30 boxes, and one in each section', async () => {
  const { batch, actions } = await open()
  await act(async () => actions.handleRemoveBox(batch.current.boxes.open[0]?.id ?? ''))
  // Removing the only box of a section leaves a new, empty one in its place.
  expect(batch.current.boxes.open).toMatchObject([{ text: '' }])
  for (let count = 0; count < 40; count++) await act(async () => actions.handleAddBox('body'))
  const { boxes, isFull } = batch.current
  // Three boxes are there at the start, so 27 of the 40 additions fit: 28 in the body and one in
  // each other section.
  expect([boxes.body.length, isFull]).toEqual([28, true])
})

test('a summary tells how far the voices are, and what is still to be paid', () => {
  // One job for each state a box can meet. The box "deleted" points to a job that is not in this
  // list, and the job of "changed" was made from another text.
  const jobs = {
    queued: {},
    failed: {},
    made: { status: 'completed', localPath: '/made.wav' },
    fetched: { status: 'completed', downloadUrl: 'link', downloadFailed: true },
    late: { status: 'completed', downloadUrl: 'link', downloadExpired: true },
    changed: { status: 'completed', localPath: '/changed.wav', text: 'as it was' },
  } as const
  // The spaces check that texts are compared and paid without them.
  const boxOf = (name: string) => ({ id: name, text: ` ${name} `, jobId: name })
  const summary = summarizeVoiceBatch(
    {
      open: [boxOf('queued'), { id: 'blank', text: ' ' }],
      body: ['made', 'fetched', 'late', 'deleted'].map(boxOf),
      end: ['changed', 'failed'].map(boxOf),
    },
    Object.entries(jobs).map(([name, fields]) => ({
      id: name,
      text: name,
      kind: 'design',
      charCount: name.length,
      createdAt: '',
      updatedAt: '',
      status: name === 'failed' ? 'failed' : 'queued',
      ...fields,
    })),
  )
  // Pending are "deleted", "changed" and "failed", at 7 + 7 + 6 = 20. Spent is 4 + 7 + 4 = 15, for
  // "made", "fetched" and "late". The failed job counts among the 5 started although its box is
  // pending, while the blank box counts nowhere.
  expect(summary).toEqual({
    pending: [
      { section: 'body', boxId: 'deleted', text: 'deleted' },
      { section: 'end', boxId: 'changed', text: 'changed' },
      { section: 'end', boxId: 'failed', text: 'failed' },
    ],
    pendingBySection: { open: 0, body: 1, end: 2 },
    credits: 20,
    redone: 0,
    started: 5,
    running: 1,
    done: 3,
    failed: 1,
    saving: 1,
    saveFailed: 1,
    expired: 1,
    spent: 15,
    readyPaths: { open: [], body: ['/made.wav'], end: [] },
    earlierFiles: { '/made.wav': [] },
  })
})
