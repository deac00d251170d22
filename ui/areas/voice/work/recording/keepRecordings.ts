import { invokeFsReaddir, invokeFsStat, joinHostPath } from '../../../../client/ipcClient'
import { inBackground } from '../../../../client/logging'
import { isOwnVoiceJob } from '../voiceJob'
import { readVoiceJobs, subscribeVoiceJobs, upsertVoiceJob } from '../voiceJobs'
import type { VoiceStore } from '../voiceStore'
import { keepRecording } from './keepVoice'
import { SAMPLES_FOLDER, trashOwnClip } from './ownFiles'

/**
 * Keeps each recording from which a voice was taken as one of the user's own, until the returned function
 * is called. What the end of the application has cut short is done at the next start.
 */
export function keepRecordings(store: VoiceStore): () => void {
  const { id } = store.project
  const tried = new Set<string>()
  const findNext = () =>
    readVoiceJobs(id).find((job) => job.recording && isOwnVoiceJob(job) && !tried.has(job.id))
  let isKeeping = false

  async function keepAll() {
    if (isKeeping) return
    isKeeping = true
    for (let next = findNext(); next?.recording; next = findNext()) {
      tried.add(next.id)
      const { path } = next.recording
      const isKept = await keepRecording(store, next.recording).catch(() => false)
      if (isKept) forget(path)
    }
    isKeeping = false
  }

  function forget(path: string) {
    const updatedAt = new Date().toISOString()
    for (const job of readVoiceJobs(id)) {
      if (job.recording?.path === path) {
        upsertVoiceJob(id, { id: job.id, recording: undefined, updatedAt })
      }
    }
  }

  const look = () => inBackground(keepAll())
  look()
  return subscribeVoiceJobs(id, look)
}

const DAY_MS = 24 * 3600_000

/** A clip that was cut of a recording stays when the application ends before anything comes of it. */
export async function removeOldClips({ project, settings }: VoiceStore): Promise<void> {
  const folder = joinHostPath(project.dir, ...SAMPLES_FOLDER)
  const inUse = [
    settings.get().cloneSource.refAudioPath,
    ...readVoiceJobs(project.id).map(({ recording }) => recording?.path),
  ]
  for (const name of await invokeFsReaddir(folder)) {
    const path = joinHostPath(folder, name)
    if (inUse.includes(path)) continue
    // The project may be open on another computer, where such a clip has just been cut.
    const { mtime } = await invokeFsStat(path)
    if (mtime < Date.now() - DAY_MS) await trashOwnClip(path)
  }
}
