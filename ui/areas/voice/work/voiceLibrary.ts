import { z } from 'zod'
import { listOf, maybe, text } from '../../../../common/checks'
import { type CloudVoiceRecord, cloudVoiceRecord, type UserVoice } from '../../../../common/voice'
import { logInfo } from '../../../client/logging'
import {
  fetchServiceJson,
  LONGEST_WAIT_MS,
  type ServiceRequest,
} from '../../../online/serviceRequest'

/** Asks for the voices that the user keeps at the service. A failure is in the log when it rejects. */
export function voiceLibraryRequest<Answer>(
  path: string,
  form: z.ZodType<Answer>,
  request: Pick<ServiceRequest, 'method' | 'body'> = {},
): Promise<Answer> {
  const { method = 'GET' } = request
  return fetchServiceJson(`/server/voice/library${path}`, form, {
    ...request,
    signal: method === 'GET' ? AbortSignal.timeout(LONGEST_WAIT_MS) : undefined,
    logLabel: `[voice-library] ${method} /server/voice/library${path}`,
    failureText: 'Voice library request failed',
  })
}

const toUserVoice = (voice: CloudVoiceRecord): UserVoice => ({
  ...voice,
  refText: voice.refText ?? '',
  durationSeconds: voice.durationSeconds ?? 0,
})

export async function listVoices(): Promise<UserVoice[]> {
  logInfo('[voice-library] list')
  const { voices } = await voiceLibraryRequest('', z.object({ voices: listOf(cloudVoiceRecord) }))
  return voices.map(toUserVoice)
}

/** Asks where to upload a recording; the upload must then name the same type of content. */
export function presignVoice(file: { filename: string; contentType: string }) {
  logInfo(`[voice-library] presign ${file.filename}`)
  const form = z.object({ uploadUrl: text, key: text, contentType: maybe(text) })
  return voiceLibraryRequest('/uploads/presign', form, { method: 'POST', body: file })
}

export async function registerVoice(
  voice: Pick<UserVoice, 'name' | 'refAudioKey' | 'refText' | 'durationSeconds'>,
): Promise<UserVoice> {
  logInfo('[voice-library] create')
  const request = { method: 'POST', body: voice } as const
  return toUserVoice(await voiceLibraryRequest('', cloudVoiceRecord, request))
}

const pathOf = (id: string) => `/${encodeURIComponent(id)}`

export async function renameVoice(id: string, name: string): Promise<void> {
  logInfo('[voice-library] rename')
  await voiceLibraryRequest(pathOf(id), z.unknown(), { method: 'PATCH', body: { name } })
}

export async function removeVoice(id: string): Promise<void> {
  logInfo('[voice-library] delete')
  await voiceLibraryRequest(pathOf(id), z.unknown(), { method: 'DELETE' })
}
