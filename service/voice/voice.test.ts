/*
 * Runs the voice routes through the whole router, with a mocked speaker and files in memory.
 * Unless a test says otherwise, a reading stays open: speak puts its resolve and reject into
 * reading, and finish waits for it and settles it, so the test decides when and how each text
 * ends. Calling start again with the same account and files stands for a restart. isDiskFull and
 * reader are looked up at each call, so a test can switch them while the service runs.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Speak } from '../../common/speaker'
import { designedVoice } from '../../common/spokenVoices'
import { readState } from '../keptState'
import { createRouter } from '../router'
import { signedInState } from '../signedInState'
import { newAccount } from '../state'
import { filesInMemory } from '../storedFiles'
import { hum } from './sound'

const DAY_MS = 24 * 3600_000
const SPOKEN = new TextEncoder().encode('a voice')

/** The texts that are being read, which end when the test lets them. */
let reading: { resolve(voice: Uint8Array): void; reject(reason: Error): void }[] = []
const speak = vi.fn<Speak>(
  () => new Promise((resolve, reject) => reading.push({ resolve, reject })),
)

let account: ReturnType<typeof newAccount>
let files: ReturnType<typeof filesInMemory>
let service: ReturnType<typeof createRouter>
let isDiskFull = false
let reader: string | undefined
const start = () =>
  createRouter(signedInState(account, 'secret'), {
    keep: async () => {
      if (isDiskFull) throw new Error('ENOSPC')
    },
    voices: {
      address: async () => 'https://localhost',
      files,
      speak,
      readerOf: async () => reader,
    },
  })
beforeEach(() => {
  // Only the date stands still. The real timers go on, which expect.poll needs for waiting, and
  // advancing the time moves the date on, so that links and uploads grow old.
  vi.useFakeTimers({ toFake: ['Date'] })
  // This forgets the calls but not an implementation, so the tests that settle readings by hand
  // stand before those that give speak another one.
  speak.mockClear()
  reading = []
  account = { ...newAccount('Lan'), voiceCredits: 10 }
  files = filesInMemory()
  isDiskFull = false
  reader = undefined
  service = start()
})
afterEach(() => vi.useRealTimers())

/**
 * A failure comes as a pair of status and text, so that one comparison covers both.
 */
async function ask(path: string, body?: object, method = body ? 'POST' : 'GET') {
  const answer = await service.fetch(
    new Request(`http://127.0.0.1/server/voice/${path}`, {
      method,
      headers: { Authorization: 'Bearer secret' },
      body: body && JSON.stringify(body),
    }),
  )
  return answer.ok ? answer.json() : [answer.status, await answer.text()]
}

const batch = (...items: [id: string, text: string][]) =>
  ask('batch', {
    kind: 'design',
    instruct: 'Female, Elderly',
    numStep: 32,
    speed: 1.5,
    items: items.map(([id, text]) => ({ id, text })),
  })
const balance = async () => (await ask('credits')).balance

/** Lets the text that is being read end, and waits for the next one. */
async function finish(end: (text: (typeof reading)[number]) => void) {
  // Exactly one, because the service reads one text after the other.
  await expect.poll(() => reading).toHaveLength(1)
  // Empties the list before settling, so that the next call of finish waits for a new reading and
  // does not meet this one again.
  reading.splice(0).forEach(end)
}

test('a batch that comes again is neither read nor paid twice', async () => {
  expect(await batch(['a', 'chào'], ['b', 'hi'])).toEqual({})
  // The first batch costs 4 + 2 of the 10 credits. Here only "you" is new and costs 3, which
  // leaves 1, too little for the 2 letters of "no".
  expect(await batch(['a', 'chào'], ['b', 'hi'], ['c', 'you'])).toEqual({})
  expect(await balance()).toBe(1)
  expect(await batch(['d', 'no'])).toEqual([402, 'Insufficient credits'])
  expect(await ask('jobs/d')).toEqual([404, ''])

  expect(await ask('jobs/a')).toMatchObject({ status: 'processing', charCount: 4 })
  // The text being read still counts as the first in the queue, so c is third behind a and b.
  expect(await ask('jobs/c')).toMatchObject({ status: 'queued', queuePosition: 3 })
  await finish(({ resolve }) => resolve(SPOKEN))
  await finish(({ reject }) => reject(new Error('no voice')))
  await finish(({ resolve }) => resolve(SPOKEN))
  await expect.poll(() => ask('jobs/c')).toMatchObject({ status: 'completed' })
  expect(await ask('jobs/b')).toMatchObject({ status: 'failed', kind: 'design' })
  // The failed text gives its 2 credits back: 1 + 2.
  expect(await balance()).toBe(3)
  expect(speak.mock.calls.map(([{ text, speed }]) => [text, speed])).toEqual([
    ['chào', 1.5],
    ['hi', 1.5],
    ['you', 1.5],
  ])
})

test('a few words without accents are read in the language of the texts beside them', async () => {
  // The texts of this test are longer than the usual 10 credits allow.
  account.voiceCredits = 1000
  await batch(['a', 'Chào cả nhà'], ['b', 'Hotline 0912'], ['c', 'This one is for our friends'])
  // Sent alone, this has no Vietnamese text beside it, unlike "Hotline 0912" in the batch above.
  await batch(['d', 'Hello 2026'])
  for (const _ of 'abcd') await finish(({ resolve }) => resolve(SPOKEN))
  const languages = speak.mock.calls.map(([{ language }]) => language)
  expect(languages).toEqual(['vi', 'vi', 'en', 'en'])
})

test('what a quit has interrupted is read at the next start, and stays paid once', async () => {
  const { jobId } = await ask('design', { text: 'chào', instruct: '' })
  await expect.poll(() => reading).toHaveLength(1)
  // Not awaited yet, because stopping waits for the open reading, which ends only when finish
  // rejects it.
  const stopped = service.stop()
  await finish(({ reject }) => reject(new Error('interrupted')))
  await stopped
  // The job kept its text, as a reading that ends after the stop changes nothing. So the new
  // service reads it again, and the 4 credits are neither returned nor taken twice: 10 - 4 is 6.
  service = start()
  await finish(({ resolve }) => resolve(SPOKEN))
  await expect.poll(() => ask(`jobs/${jobId}`)).toMatchObject({ status: 'completed' })
  expect(await balance()).toBe(6)
})

test('what the disk does not take is not paid, and is there once when it is sent again', async () => {
  // Keeps the expected errors out of the test output.
  vi.spyOn(console, 'error').mockReturnValue()
  isDiskFull = true
  const submit = () => ask('design', { text: 'chào', instruct: '' })
  const full = [500, 'Internal Server Error']
  expect([await submit(), await submit()]).toEqual([full, full])
  // Both come at once, so the second may meet jobs of the first that are about to be taken back.
  // Neither may claim success.
  const twice = [batch(['a', 'hi']), batch(['a', 'hi'])]
  expect(await Promise.all(twice)).toEqual([full, full])
  isDiskFull = false
  expect([await balance(), account.voiceJobs]).toEqual([10, []])
  // The speaker already had this text when its job was taken back. It has to end before the next
  // one can begin, and its sound belongs to no job.
  await finish(({ resolve }) => resolve(SPOKEN)) // which had begun

  const { jobId } = await submit()
  expect(await batch(['a', 'hi'])).toEqual({})
  await finish(({ resolve }) => resolve(SPOKEN))
  await finish(({ resolve }) => resolve(SPOKEN))
  await expect.poll(() => ask('jobs/a')).toMatchObject({ status: 'completed' })
  expect(account.voiceJobs.map(({ id }) => id)).toEqual([jobId, 'a'])
  // One text of 4 letters and one of 2 are paid once each: 10 - 6.
  expect(await balance()).toBe(4)
})

const send = async (url: string, init?: RequestInit) => {
  const answer = await service.fetch(new Request(url, init))
  return [answer.status, await answer.text()]
}
const put = (url: string, body: BodyInit, type = 'audio/wav') => {
  // Letters are counted as bytes, which holds for plain ASCII such as the texts used here.
  const size = body instanceof Blob ? body.size : String(body).length
  const headers = { 'Content-Type': type, 'Content-Length': String(size) }
  return send(url, { method: 'PUT', headers, body })
}
const aFile = { filename: 'ref.wav', contentType: 'audio/wav' }

test('a link lets its owner do one thing with one file, for a time', async () => {
  const { key, uploadUrl } = await ask('uploads/presign', aFile)
  const clone = () => ask('clone', { text: 'hi', refAudioKey: key })
  // The key is known, but nothing has been sent for it yet.
  expect(await clone()).toEqual([400, 'No such recording.'])
  // The link is bound to the type that was named when it was made. The next two lines try an
  // altered address and another method.
  expect((await put(uploadUrl, 'abc', 'audio/mpeg'))[0]).toBe(403)
  expect((await put(`${uploadUrl}0`, 'abc'))[0]).toBe(403)
  expect((await send(uploadUrl))[0]).toBe(403)
  expect(await put(uploadUrl, 'abc')).toEqual([200, ''])
  // The same link may be used again while it lasts, also for other content.
  expect(await put(uploadUrl, 'abcd')).toEqual([200, ''])
  expect(await clone()).toMatchObject({ jobId: expect.any(String) })
  // The file is still there, but nothing says any more that it belongs to this user.
  account.voiceUploads = []
  expect(await clone()).toEqual([400, 'No such recording.'])

  await finish(({ resolve }) => resolve(SPOKEN))
  const [job] = account.voiceJobs
  await expect.poll(() => ask(`jobs/${job?.id}`)).toHaveProperty('downloadUrl')
  const { downloadUrl } = await ask(`jobs/${job?.id}`)
  expect(await send(downloadUrl)).toEqual([200, 'a voice'])
  vi.advanceTimersByTime(DAY_MS)
  expect(await send(downloadUrl)).toEqual([403, 'ExpiredRequest'])
  expect(await put(uploadUrl, 'abc')).toEqual([403, 'ExpiredRequest'])
  // Only the link grows old, not the file: asking for the job again gives a new one.
  const renewed = await ask(`jobs/${job?.id}`)
  expect(await send(renewed.downloadUrl)).toEqual([200, 'a voice'])
})

test('a cloned voice is as high as its recording', async () => {
  const { key, uploadUrl } = await ask('uploads/presign', aFile)
  // The pitch is set apart from what the voice is called, so a female voice near 234 Hz below can
  // only come from listening to the recording.
  const voice = { ...designedVoice('Male'), pitchHz: 234 }
  // 99 letters at 16 a second make a tone of about 6.2 seconds.
  const recording = await hum({ text: 'x'.repeat(99), language: 'en', speed: 1, voice })
  await put(uploadUrl, new Blob([recording as BlobPart]))
  await ask('clone', { text: 'hi', refAudioKey: key, refText: 'x' })
  // The reading begins in the background, so the answer to the request does not show that speak
  // was called.
  await expect.poll(() => speak).toHaveBeenCalled()
  const [[speech] = []] = speak.mock.calls
  expect(speech?.voice.isFemale).toBe(true)
  expect(Math.abs((speech?.voice.pitchHz ?? 0) - 234)).toBeLessThan(6)
})

test('the voices that a user keeps can be heard, renamed and removed, and outlive other recordings', async () => {
  // One recording from each of the two routes that start an upload. Only the second becomes a
  // voice.
  const uploads = [
    await ask('uploads/presign', aFile),
    await ask('library/uploads/presign', aFile),
  ] as const
  expect(uploads[1].contentType).toBe('audio/wav')
  for (const { uploadUrl } of uploads) await put(uploadUrl, 'abc')
  const [loose, { key: refAudioKey }] = uploads
  const facts = { name: 'Giọng tôi', refAudioKey, refText: 'xin chào', durationSeconds: 9.5 }
  const voice = await ask('library', facts)
  expect(voice).toMatchObject({ ...facts, sizeBytes: 3, createdAt: new Date().toISOString() })
  expect(await ask('library', { ...facts, refAudioKey: 'other' })).toEqual([
    400,
    'No such recording.',
  ])

  vi.advanceTimersByTime(2 * DAY_MS)
  // Starting an upload is what clears old recordings. The loose one is two days old and goes,
  // while the other has left the uploads for the library and keeps its 3 bytes.
  await ask('uploads/presign', aFile)
  expect(await Promise.all([loose.key, refAudioKey].map(files.size))).toEqual([0, 3])
  expect(await ask(`library/${voice.id}`, { name: 'Mai' }, 'PATCH')).toEqual({})
  expect(await ask('library')).toEqual({
    voices: [{ ...voice, name: 'Mai' }],
    usage: { voices: 1, bytes: 3 },
  })
  // Previews lead to the host that was asked, not to the address given in start. This link still
  // works two days later, unlike those for uploads and finished jobs.
  expect(new URL(voice.previewUrl).origin).toBe('http://127.0.0.1')
  expect(await send(voice.previewUrl)).toEqual([200, 'abc'])

  expect(await ask(`library/${voice.id}`, undefined, 'DELETE')).toEqual({})
  expect((await ask('library')).voices).toEqual([])
  expect((await send(voice.previewUrl))[0]).toBe(404)
})

test('there are sample voices for everybody, each with a sound of its own', async () => {
  // Takes out the two lists to get an account as it is stored without them. readState has to fill
  // them in, or the routes below would find none.
  const { voiceUploads, voiceLibrary, ...earlier } = account
  const kept = JSON.stringify({ accounts: [earlier], sessions: [], deviceLogins: [] })
  const before = { folder: '', port: 0, read: async () => kept, write: async () => {} }
  ;[account = earlier as typeof account] = (await readState('', before)).accounts
  service = start()
  // The sound is the text itself, so a preview shows which words were read for it.
  speak.mockImplementation(async ({ text }) => new TextEncoder().encode(text))
  const { templates } = await ask('templates')
  expect(templates.length).toBeGreaterThan(2)
  for (const { name, previewUrl } of templates) {
    expect((await send(previewUrl))[1]).toContain(name)
  }
  const { id } = templates[0]
  expect(await ask('clone', { text: 'hi', templateId: id })).toHaveProperty('jobId')
  expect(await ask('clone', { text: 'hi', templateId: 'none' })).toEqual([
    400,
    'No such sample voice.',
  ])
  // The samples are offered to everybody but are not among the voices that the user keeps.
  expect(await ask('library')).toMatchObject({ voices: [] })
})

test('a sample voice that the disk took only in part is made anew', async () => {
  speak.mockResolvedValue(SPOKEN)
  // The real function is fetched before the spy takes its place, so that the mock can still write
  // with it.
  const { append } = files
  // Once, 4 of the 7 letters are stored before the failure. The second request must not take that
  // rest for a finished sample.
  vi.spyOn(files, 'append').mockImplementationOnce(async (id, from) => {
    await append(id, from, new Blob(['a vo']).stream() as never)
    throw new Error('ENOSPC')
  })
  expect((await ask('templates'))[0]).toBe(500)
  for (const { previewUrl } of (await ask('templates')).templates) {
    expect(await send(previewUrl)).toEqual([200, 'a voice'])
  }
})

test('the samples are those of whoever reads now, also when that changes while they are made', async () => {
  const sounds = async () => {
    const { templates } = await ask('templates')
    const urls: string[] = templates.map(({ previewUrl }: { previewUrl: string }) => previewUrl)
    // Equal sounds fall together in the set, so a single entry means that all samples have the
    // same reader.
    return new Set(await Promise.all(urls.map(async (url) => (await send(url))[1])))
  }
  const read = async () => new TextEncoder().encode(reader ?? 'eSpeak')
  speak.mockImplementation(read)
  expect(await sounds()).toEqual(new Set(['eSpeak']))
  reader = 'model'
  // The reader changes while the first sample is being made, which still comes out as "model". The
  // set below shows that it is not kept among the others.
  speak.mockImplementationOnce(async () => {
    reader = 'better model'
    return new TextEncoder().encode('model')
  })
  expect(await sounds()).toEqual(new Set(['better model']))
  reader = undefined
  speak.mockClear()
  // Back at the first reader, its samples are still there: two requests at once get them without a
  // single new reading.
  expect(await Promise.all([sounds(), sounds()])).toEqual(Array(2).fill(new Set(['eSpeak'])))
  expect(speak).not.toHaveBeenCalled()
})

test('inside a page, there is a tone as long as the text', async () => {
  // No surroundings are given here, so the router uses its own, where a tone takes the place of
  // speech.
  service = createRouter(signedInState(account, 'secret'))
  expect(await ask('credits')).toEqual({ balance: 10, standIn: true })
  const { jobId } = await ask('design', { text: 'xin chào', instruct: 'Male' })
  await expect.poll(() => ask(`jobs/${jobId}`)).toMatchObject({ status: 'completed' })
  const { downloadUrl } = await ask(`jobs/${jobId}`)
  const [status, sound] = await send(downloadUrl)
  // A WAV file begins with these four letters.
  expect([status, String(sound).slice(0, 4)]).toEqual([200, 'RIFF'])
})

test('while a tone is made, everybody else has their turn', async () => {
  // The half second makes the last part shorter than the others, so that the cut is covered too.
  const secs = 100.5
  const speech = { language: 'en', speed: 1, voice: designedVoice('Male') } as const
  await hum({ ...speech, text: 'x' }) // loads what it takes
  let turns = 0
  // Calls itself again through the event loop, so turns counts how often other work could have
  // run.
  let next = setImmediate(function count() {
    turns++
    next = setImmediate(count)
  })
  const { length } = await hum({ ...speech, text: 'x'.repeat(secs * 16) })
  clearImmediate(next)
  // 16,000 samples of 2 bytes make 32,000 bytes a second, and the header takes 44: 3,216,044 in
  // all.
  expect(length).toBe(secs * 32_000 + 44)
  // About one turn for each second of sound. A tone made in one go would leave hardly any.
  expect(turns).toBeGreaterThanOrEqual(100)
})
