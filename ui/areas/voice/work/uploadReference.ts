import { invokeFsExists } from '../../../client/ipcClient'
import { baseName } from '../../../kit/format'
import { audioMimeFor, presignVoiceRef, uploadVoiceRef } from './voiceClient'
import { accepted, VoiceNotSent } from './voiceProblem'

/** Gives the service a recording on this computer, and answers the key by which it knows it. */
export async function uploadReference(filePath: string): Promise<string> {
  if (!(await invokeFsExists(filePath).catch(() => false))) {
    throw new VoiceNotSent({ problem: 'voice.errors.audioFileMissing' })
  }
  const contentType = audioMimeFor(filePath)
  const { key, uploadUrl } = accepted(
    await presignVoiceRef({ filename: baseName(filePath) || 'ref.wav', contentType }),
    'voice.errors.presignFailed',
  )
  accepted(
    await uploadVoiceRef({ url: uploadUrl, contentType, filePath }),
    'voice.errors.uploadFailed',
  )
  return key
}
