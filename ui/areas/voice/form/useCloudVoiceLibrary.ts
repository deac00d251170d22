import { queryOptions, useQuery, useQueryClient } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { toast } from 'sonner'
import type { UserVoice } from '../../../../common/voice'
import { invokeVoiceUploadFile } from '../../../client/ipcClient'
import { describeError, logError } from '../../../client/logging'
import { baseName } from '../../../kit/format'
import {
  listVoices,
  presignVoice,
  registerVoice,
  removeVoice,
  renameVoice,
} from '../work/voiceLibrary'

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
  const { t } = useTranslation()
  const { data, isLoadingError, refetch } = useQuery(voicesQuery)
  const voices = data ?? []

  async function show(change: (voices: UserVoice[]) => UserVoice[]) {
    // An answer that is on its way would undo the change.
    await queryClient.cancelQueries(voicesQuery)
    queryClient.setQueryData(voicesQuery.queryKey, (voices = []) => change(voices))
  }
  const listAgain = () => queryClient.invalidateQueries(voicesQuery)

  /** Where the service doesn't take the change, the voice is back as it was, and the user is told. */
  async function change(
    id: string,
    changed: Partial<UserVoice> | null,
    request: () => Promise<void>,
  ) {
    const index = voices.findIndex((voice) => voice.id === id)
    const before = voices.slice(index, index + 1)
    const put = (latest: UserVoice[]) =>
      show((voices) => voices.filter((voice) => voice.id !== id).toSpliced(index, 0, ...latest))
    await put(changed ? before.map((voice) => ({ ...voice, ...changed })) : [])
    try {
      await request()
    } catch {
      await put(before)
      toast.error(t('voice.clone.changeNotSaved'))
    }
    listAgain()
  }

  return {
    voices,
    /** False once it is known that there is no such voice: it was removed, or is somebody else's. */
    mayHaveVoice: (id: string) => data?.some((voice) => voice.id === id) ?? true,
    /** Only where the voices could not be loaded. */
    reload: isLoadingError ? () => void refetch() : undefined,

    /** Answers the new voice; null when it could not be saved. */
    async addFromClip(clip: VoiceClip): Promise<UserVoice | null> {
      const voice = await saveClip(clip).catch(() => null)
      if (!voice) return null
      await show((voices) => [voice, ...voices.filter(({ id }) => id !== voice.id)])
      listAgain()
      return voice
    },

    renameVoice: (id: string, name: string) => change(id, { name }, () => renameVoice(id, name)),
    removeVoice: (id: string) => change(id, null, () => removeVoice(id)),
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
