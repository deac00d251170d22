import { z } from 'zod'
import { listOf, maybe, number, record, text } from '../../../../common/checks'
import {
  type ReadingVoice,
  type VoiceBatchRequest,
  type VoiceParams,
  type VoiceSubmitBody,
  voiceJobRecord,
  voiceTemplate,
} from '../../../../common/voice'
import { invokeVoiceUploadFile } from '../../../client/ipcClient'
import { describeError, logError, logInfo } from '../../../client/logging'
import { taggedErrorClass } from '../../../client/taggedError'
import { answerOf, fetchService, LONGEST_WAIT_MS } from '../../../online/serviceRequest'
import type { Recording } from './voiceJob'

/** The session is no longer valid. */
export class VoiceUnauthorized extends taggedErrorClass('VoiceUnauthorized')<{ body: string }> {
  override get message(): string {
    return this.body
  }
}

export class VoiceHttpError extends taggedErrorClass('VoiceHttpError')<{
  status: number
  body: string
}> {
  override get message(): string {
    return `${this.status} ${this.body}`
  }
}

/** No answer came, or one that nobody can read. */
export class VoiceNetworkError extends taggedErrorClass('VoiceNetworkError')<{ cause: unknown }> {
  override get message(): string {
    return describeError(this.cause)
  }
}

export type VoiceError = VoiceUnauthorized | VoiceHttpError | VoiceNetworkError

interface VoiceRequest {
  body?: object
  /** Gives it up. */
  signal?: AbortSignal
}

/** Posts when there is a body. Answers with a failure instead of rejecting. */
async function voiceRequest<Answer>(
  path: string,
  form: z.ZodType<Answer>,
  { body, signal = AbortSignal.timeout(LONGEST_WAIT_MS) }: VoiceRequest = {},
): Promise<Answer | VoiceError> {
  const method = body ? 'POST' : 'GET'
  const label = `[voice] ${method} /server/voice/${path}`
  try {
    const response = await fetchService(`/server/voice/${path}`, { method, body, signal })
    if (!response.ok) return await refusalOf(response, label)
    return await answerOf(response, form)
  } catch (cause) {
    logError(`${label} fetch failed: ${describeError(cause)}`)
    return new VoiceNetworkError({ cause })
  }
}

async function refusalOf(response: Response, label: string) {
  const { status, statusText } = response
  const text = await response.text().catch(() => '')
  logError(`${label} non-ok status=${status} body=${text}`)
  const body = text || statusText
  return status === 401 || status === 403
    ? new VoiceUnauthorized({ body })
    : new VoiceHttpError({ status, body })
}

const voiceCredits = z.object({
  /** The number of characters that the user may still have read. */
  balance: number,
  /** Whether this service makes something else in place of real voices. */
  standIn: maybe(z.boolean()),
})

export type VoiceCredits = z.infer<typeof voiceCredits>

export function fetchVoiceCredits() {
  logInfo('[voice] fetchCredits')
  return voiceRequest('credits', voiceCredits)
}

/** Their samples may still have to be spoken, which takes a slow computer long. */
const LONGEST_SAMPLES_MS = 5 * 60_000

export function fetchVoiceTemplates() {
  logInfo('[voice] fetchTemplates')
  return voiceRequest('templates', z.object({ templates: listOf(voiceTemplate) }), {
    signal: AbortSignal.timeout(LONGEST_SAMPLES_MS),
  })
}

const AUDIO_MIMES = {
  wav: 'audio/wav',
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  flac: 'audio/flac',
  ogg: 'audio/ogg',
  webm: 'audio/webm',
}

export const audioMimeFor = (path: string): string | undefined =>
  Object.entries(AUDIO_MIMES).find(([ending]) => path.toLowerCase().endsWith(`.${ending}`))?.[1]

/** Asks where to upload a recording; the upload must then name the same type of content. */
export function presignVoiceRef(file: { filename: string; contentType?: string }) {
  logInfo(`[voice] presign filename=${file.filename}`)
  return voiceRequest('uploads/presign', z.object({ key: text, uploadUrl: text }), {
    body: file,
  })
}

export async function uploadVoiceRef(upload: {
  url: string
  contentType?: string
  filePath: string
}): Promise<VoiceNetworkError | undefined> {
  logInfo(`[voice] uploadRef path=${upload.filePath}`)
  try {
    await invokeVoiceUploadFile(upload.url, upload.contentType, upload.filePath)
  } catch (cause) {
    return new VoiceNetworkError({ cause })
  }
}

/** What the user has filled in. */
export type VoiceSubmitForm = VoiceParams & { text: string } & (
    | { kind: 'design'; instruct: string }
    | {
        kind: 'clone'
        templateId?: string
        /** Names a recording that is uploaded already. */
        refAudioKey?: string
        /** A recording that is still to be uploaded; else empty. */
        refAudioPath: string
        refText?: string
      }
  )

/** Where the voice comes from that a form asks for. */
export function originOf(form: VoiceSubmitForm): 'design' | 'template' | 'user' | 'upload' {
  if (form.kind === 'design') return 'design'
  if (form.templateId) return 'template'
  return form.refAudioKey ? 'user' : 'upload'
}

/** That the user brings for it now. */
export const recordingOf = (form: VoiceSubmitForm): Recording | undefined =>
  form.kind === 'clone' && form.refAudioPath
    ? { path: form.refAudioPath, text: form.refText ?? '' }
    : undefined

interface VoiceSubmission {
  pendingForm: VoiceSubmitForm
  /** Names the recording when it was uploaded for this. */
  refAudioKey: string | null
}

export function buildVoiceSubmitBody(submission: VoiceSubmission): VoiceSubmitBody {
  const { text, numStep, speed, duration } = submission.pendingForm
  return { ...sourceOf(submission), text, numStep, speed, duration }
}

function sourceOf({ pendingForm: form, refAudioKey }: VoiceSubmission): ReadingVoice {
  if (form.kind === 'design') return { kind: form.kind, instruct: form.instruct }
  return form.templateId
    ? { kind: form.kind, templateId: form.templateId }
    : {
        kind: form.kind,
        refAudioKey: refAudioKey ?? form.refAudioKey ?? '',
        refText: form.refText,
      }
}

/** Waits as long as it takes: given up and sent again, it would be paid twice. */
export function submitJob({ kind, ...body }: VoiceSubmitBody) {
  logInfo(`[voice] submit ${kind} len=${body.text.length}`)
  return voiceRequest(kind, z.object({ jobId: text, queuePosition: maybe(number) }), {
    body,
    signal: new AbortController().signal,
  })
}

/** Many texts may go by a slow line, and the recording is listened to. */
const LONGEST_BATCH_MS = 60_000

/** The jobs are then found by the ids of the items, with which it can be sent again. */
export function submitVoiceBatch(batch: VoiceBatchRequest, cancelled: AbortSignal) {
  logInfo(`[voice] submit batch kind=${batch.kind} count=${batch.items.length}`)
  const signal = AbortSignal.any([cancelled, AbortSignal.timeout(LONGEST_BATCH_MS)])
  return voiceRequest('batch', record(), { body: batch, signal })
}

export const fetchVoiceJob = (jobId: string) =>
  voiceRequest(`jobs/${encodeURIComponent(jobId)}`, voiceJobRecord)
