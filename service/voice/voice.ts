/*
 * Answers a signed-in account's requests to have texts read aloud. A body is checked against a
 * schema, the voice it asks for is resolved, each text gets its language, and the whole goes to
 * the jobs in one call. What that call returns is handed to `ifNotKept` before the answer goes
 * out, and the client then asks for a job by its id until a download link comes with it. Previews
 * of the sample voices take another path: they are spoken within the request and kept as files.
 */
import { Hono } from 'hono'
import { HTTPException } from 'hono/http-exception'
import { z } from 'zod'
import { text } from '../../common/checks'
import type { Speaker, SpokenVoice } from '../../common/speaker'
import { guessTextLanguage } from '../../common/speech'
import {
  designedVoice,
  SAMPLE_VOICES,
  type SampleVoice,
  sampleVoice,
} from '../../common/spokenVoices'
import {
  LONGEST_REF_TEXT,
  LONGEST_TEXT,
  type ReadingVoice,
  type VoiceJobRecord,
  type VoiceKind,
  type VoiceTemplate,
} from '../../common/voice'
import { bodyOf } from '../body'
import type { SignedIn } from '../session'
import type { StoredVoiceJob, VoiceJobs, VoiceJobsState } from './jobs'
import { library, sizeOfRecording, startUpload, type VoiceLibraryState } from './library'
import type { VoiceFiles } from './voiceFiles'
import { clonedVoice, sampleText } from './voices'

export type VoiceState = VoiceJobsState & VoiceLibraryState

const spokenText = text.min(1).max(LONGEST_TEXT)
const speed = z.number().min(0.5).max(2).default(1)
const newUpload = z.object({ filename: text, contentType: text.optional() })

/**
 * The order counts: a body with both `templateId` and `refAudioKey` matches the first clone shape,
 * and the key is dropped from the result.
 */
const readingVoice = z.union([
  z.object({ kind: z.literal('design'), instruct: text }),
  z.object({ kind: z.literal('clone'), templateId: text }),
  z.object({
    kind: z.literal('clone'),
    refAudioKey: text,
    refText: text.max(LONGEST_REF_TEXT).optional(),
  }),
]) satisfies z.ZodType<ReadingVoice>

const batch = readingVoice.and(
  z.object({ speed, items: z.array(z.object({ id: text, text: spokenText })) }),
)
/** Of a single text, the address tells the kind. */
const single = (kind: VoiceKind) =>
  z.preprocess(
    (body) => ({ ...(body as object), kind }),
    readingVoice.and(z.object({ speed, text: spokenText })),
  )

/** A few words without accents, such as "Hotline 0912 345 678", are in the language of the texts beside them. */
function languageOf(text: string, all: { text: string }[]) {
  // Counts runs of letters, so "Hotline 0912 345 678" has one word and is judged by the joined
  // texts. From four words on, a text is judged alone.
  const words = text.match(/\p{L}+/gu) ?? []
  return guessTextLanguage(words.length > 3 ? text : all.map((item) => item.text).join('\n'))
}

export function voice(jobs: VoiceJobs, files: VoiceFiles, speaker: Speaker) {
  async function voiceOf(account: VoiceState, asked: ReadingVoice): Promise<SpokenVoice> {
    if ('instruct' in asked) return designedVoice(asked.instruct)
    if ('refAudioKey' in asked) {
      // The size itself is not used. The call is awaited first so that its failure ends the
      // request before the recording is read.
      await sizeOfRecording(account, files, asked.refAudioKey)
      return clonedVoice(await files.read(asked.refAudioKey))
    }
    const sample = SAMPLE_VOICES.find(({ id }) => id === asked.templateId)
    if (!sample) throw new HTTPException(400, { message: 'No such sample voice.' })
    return sampleVoice(sample)
  }

  async function add(
    account: VoiceState,
    asked: ReadingVoice & { speed: number; items: { id: string; text: string }[] },
  ) {
    const voice = await voiceOf(account, asked)
    // Asked once for the whole batch, so its items share one answer; it is undefined if the
    // speaker has no `isReal`.
    const promised = { voice, speed: asked.speed, isReal: await speaker.isReal?.() }
    const items = asked.items.map(({ id, text }) => ({
      id,
      speech: { ...promised, text, language: languageOf(text, asked.items) },
    }))
    return jobs.add(account, asked.kind, items)
  }

  /** Named after who reads it, so that another one makes it anew. */
  async function idOfSample(sample: SampleVoice) {
    const reader = await speaker.readerOf?.(sampleVoice(sample))
    return `sample-${sample.id}-voice${reader ? `-${reader}` : ''}`
  }

  /** Made when it is first asked for. */
  async function makeSample(sample: SampleVoice): Promise<string> {
    const fileId = await idOfSample(sample)
    // An empty file counts as none and is made again.
    if (await files.size(fileId)) return fileId
    const speech = { text: sampleText(sample.name), voice: sampleVoice(sample), speed: 1 }
    const sound = await speaker.speak({ ...speech, language: 'vi' })
    if ((await idOfSample(sample)) !== fileId) return makeSample(sample) // the reader changed meanwhile
    await files.write(fileId, sound)
    return fileId
  }

  /** That are being made. Who asks meanwhile waits for the same ones. */
  const samples = new Map<SampleVoice, Promise<string>>()
  function fileOfSample(sample: SampleVoice) {
    // Nothing is awaited between `get` and `set`, so two requests cannot both start the same
    // sample. The entry goes on failure too, so that the next request tries again.
    const making = samples.get(sample) ?? makeSample(sample).finally(() => samples.delete(sample))
    samples.set(sample, making)
    return making
  }

  async function answerFor({ speech, fileId, ...job }: StoredVoiceJob): Promise<VoiceJobRecord> {
    if (job.status === 'queued') return { queuePosition: jobs.positionOf(job.id), ...job }
    // A completed job without a file is returned without a link. The link is made anew for each
    // answer, since it runs out after an hour.
    const isThere = job.status === 'completed' && fileId
    return isThere ? { ...job, downloadUrl: await files.downloadUrl(fileId) } : job
  }

  return new Hono<SignedIn<VoiceState>>()
    .get('/credits', (c) => c.json({ balance: c.var.account.voiceCredits, standIn: true }))
    .get('/templates', async (c) => {
      const templates = SAMPLE_VOICES.map(async (sample): Promise<VoiceTemplate> => {
        const previewUrl = files.previewUrl(c, await fileOfSample(sample))
        return { id: sample.id, name: sample.name, previewUrl }
      })
      return c.json({ templates: await Promise.all(templates) })
    })
    .post('/uploads/presign', async (c) => {
      const { contentType } = await bodyOf(c, newUpload)
      return c.json(await startUpload(c.var.account, files, contentType))
    })
    .post('/:kind{clone|design}', async (c) => {
      // The pattern of the route admits just these two kinds, which makes the cast hold. The
      // single text becomes a batch of one, under an id made here for the client to ask with.
      const { text, ...asked } = await bodyOf(c, single(c.req.param('kind') as VoiceKind))
      const id = crypto.randomUUID()
      c.var.ifNotKept(await add(c.var.account, { ...asked, items: [{ id, text }] }))
      return c.json({ jobId: id, queuePosition: jobs.positionOf(id) })
    })
    .post('/batch', async (c) => {
      c.var.ifNotKept(await add(c.var.account, await bodyOf(c, batch)))
      return c.json({})
    })
    .get('/jobs/:id', async (c) => {
      // Looks among the account's own jobs, so the id of somebody else's job is answered as not
      // found.
      const job = c.var.account.voiceJobs.find(({ id }) => id === c.req.param('id'))
      return job ? c.json(await answerFor(job)) : c.notFound()
    })
    .route('/library', library(files))
}
