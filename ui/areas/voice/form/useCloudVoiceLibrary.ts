import { queryOptions, useQuery, useQueryClient } from '@tanstack/react-query'
import type { UserVoice } from '../../../../common/voice'
import { invokeVoiceUploadFile } from '../../../client/ipcClient'
import { describeError, logError } from '../../../client/logging'
import { baseName } from '../../../kit/format'
import { listVoices, presignVoice, registerVoice, removeVoice, renameVoice } from './voiceLibrary'

const voicesQuery = queryOptions({
  queryKey: ['voiceLibrary'],
  queryFn: listVoices,
  staleTime: 0,
})

export interface VoiceClip {
  audioPath: string
  name: string
  /** What is said in it. */
  refText: string
  durationSeconds: number
}

/** The voices that the user keeps at the service. A change shows at once, and again as the service has it. */
export function useCloudVoiceLibrary() {
  const queryClient = useQueryClient()
  const { data: voices = [] } = useQuery(voicesQuery)

  async function show(change: (voices: UserVoice[]) => UserVoice[]) {
    // An answer that is on its way would undo the change.
    await queryClient.cancelQueries(voicesQuery)
    queryClient.setQueryData(voicesQuery.queryKey, (voices = []) => change(voices))
  }
  const listAgain = () => queryClient.invalidateQueries(voicesQuery)

  return {
    voices,

    /** Answers the new voice; null when it could not be saved. */
    async addFromClip(clip: VoiceClip): Promise<UserVoice | null> {
      const voice = await saveClip(clip).catch(() => null)
      if (!voice) return null
      await show((voices) => [voice, ...voices.filter(({ id }) => id !== voice.id)])
      listAgain()
      return voice
    },

    async renameVoice(id: string, name: string) {
      await show((voices) => voices.map((voice) => (voice.id === id ? { ...voice, name } : voice)))
      await renameVoice(id, name).catch(() => {}) // the list then has the old name again
      await listAgain()
    },

    async removeVoice(id: string) {
      await show((voices) => voices.filter((voice) => voice.id !== id))
      await removeVoice(id).catch(() => {}) // the list then has the voice again
      await listAgain()
    },
  }
}

async function saveClip({ audioPath, ...voice }: VoiceClip) {
  const file = { filename: baseName(audioPath), contentType: 'audio/wav' }
  const upload = await presignVoice(file)
  try {
    await invokeVoiceUploadFile(upload.uploadUrl, upload.contentType ?? file.contentType, audioPath)
  } catch (error) {
    logError(`[voice-library] clip upload failed: ${describeError(error)}`)
    throw error
  }
  return registerVoice({ ...voice, refAudioKey: upload.key })
}
