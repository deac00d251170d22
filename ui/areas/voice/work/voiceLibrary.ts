/*
 * Lists, adds, renames and removes the voices that the user keeps at the service. The requests go
 * through voiceLibraryRequest, which checks each answer against a form and rejects on failure, so
 * callers have to catch. Saving a voice takes three steps in a fixed order: ask for a place to
 * upload to, upload the clip through the host, and create the voice with the key from the first
 * step.
 */
import { z } from 'zod'
import { listOf, text } from '../../../../common/checks'
import { type CloudVoiceRecord, cloudVoiceRecord, type UserVoice } from '../../../../common/voice'
import { invokeVoiceUploadFile } from '../../../client/ipcClient'
import { describeError, logError, logInfo } from '../../../client/logging'
import { baseName } from '../../../kit/format'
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
  // Only reading is given a time limit here: a change that is given up may have been made at the
  // service all the same.
  return fetchServiceJson(`/server/voice/library${path}`, form, {
    ...request,
    signal: method === 'GET' ? AbortSignal.timeout(LONGEST_WAIT_MS) : undefined,
    logLabel: `[voice-library] ${method} /server/voice/library${path}`,
    failureText: 'Voice library request failed',
  })
}

/**
 * Fills in what the service may leave out, so a duration of 0 can also mean that none was told.
 */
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

export interface VoiceClip {
  /**
   * Stays on this computer: saveVoice takes it out of the body and names the file by its base
   * name.
   */
  audioPath: string
  name: string
  /** What is said in it. */
  refText: string
  durationSeconds: number
}

export async function saveVoice({ audioPath, ...voice }: VoiceClip): Promise<UserVoice> {
  const { uploadUrl, key, contentType } = await presignVoice(baseName(audioPath))
  try {
    await invokeVoiceUploadFile(uploadUrl, contentType, audioPath)
  } catch (error) {
    logError(`[voice-library] clip upload failed: ${describeError(error)}`)
    // Ends the saving here, so that no voice is created whose clip never arrived.
    throw error
  }
  logInfo('[voice-library] create')
  const request = { method: 'POST', body: { ...voice, refAudioKey: key } } as const
  return toUserVoice(await voiceLibraryRequest('', cloudVoiceRecord, request))
}

/** Asks where to upload a recording; the upload must then name the same type of content. */
function presignVoice(filename: string) {
  logInfo(`[voice-library] presign ${filename}`)
  const contentType = 'audio/wav'
  // If the answer has no usable type, the one that was asked for is used for the upload.
  const form = z.object({ uploadUrl: text, key: text, contentType: text.catch(contentType) })
  const body = { filename, contentType }
  return voiceLibraryRequest('/uploads/presign', form, { method: 'POST', body })
}

/**
 * Encoded, so that an id with a slash stays one part of the path.
 */
const pathOf = (id: string) => `/${encodeURIComponent(id)}`

export async function renameVoice(id: string, name: string): Promise<void> {
  logInfo('[voice-library] rename')
  // Whatever the answer holds is accepted and dropped; only a failure matters.
  await voiceLibraryRequest(pathOf(id), z.unknown(), { method: 'PATCH', body: { name } })
}

export async function removeVoice(id: string): Promise<void> {
  logInfo('[voice-library] delete')
  await voiceLibraryRequest(pathOf(id), z.unknown(), { method: 'DELETE' })
}
