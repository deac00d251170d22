import { queryOptions } from '@tanstack/react-query'
import { toast } from 'sonner'
import type { UserVoice } from '../../../../common/voice'
import { queryClient } from '../../../client/queryClient'
import { i18n } from '../../../i18n/i18n'
import { listVoices, removeVoice, renameVoice, saveVoice, type VoiceClip } from './voiceLibrary'

/** The voices that the user keeps at the service. A change shows at once, and again as the service has it. */
export const ownVoicesQuery = queryOptions({
  queryKey: ['voiceLibrary'],
  queryFn: listVoices,
  staleTime: 0,
})

async function show(change: (voices: UserVoice[]) => UserVoice[]) {
  // An answer that is on its way would undo the change.
  await queryClient.cancelQueries(ownVoicesQuery)
  queryClient.setQueryData(ownVoicesQuery.queryKey, (voices = []) => change(voices))
}
export const listAgain = () => queryClient.invalidateQueries(ownVoicesQuery)

/** Answers the new voice; null when it could not be saved. */
export async function addOwnVoice(clip: VoiceClip): Promise<UserVoice | null> {
  const voice = await saveVoice(clip).catch(() => null)
  if (!voice) return null
  await show((voices) => [voice, ...voices.filter(({ id }) => id !== voice.id)])
  listAgain()
  return voice
}

export const renameOwnVoice = (id: string, name: string) =>
  change(id, { name }, () => renameVoice(id, name))

export const removeOwnVoice = (id: string) => change(id, null, () => removeVoice(id))

/** Where the service doesn't take the change, the voice is back as it was, and the user is told. */
async function change(
  id: string,
  changed: Partial<UserVoice> | null,
  request: () => Promise<void>,
) {
  const voices = queryClient.getQueryData(ownVoicesQuery.queryKey) ?? []
  const index = voices.findIndex((voice) => voice.id === id)
  const before = voices.slice(index, index + 1)
  const put = (latest: UserVoice[]) =>
    show((voices) => voices.filter((voice) => voice.id !== id).toSpliced(index, 0, ...latest))
  await put(changed ? before.map((voice) => ({ ...voice, ...changed })) : [])
  try {
    await request()
  } catch {
    await put(before)
    toast.error(i18n.t('voice.clone.changeNotSaved'))
  }
  listAgain()
}
