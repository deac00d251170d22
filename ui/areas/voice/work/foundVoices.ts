import { VOICES_DIR } from '../../../../common/projects'
import { invokeFsReaddir, invokeFsStat, joinHostPath } from '../../../client/ipcClient'
import type { OpenProject } from '../../../project/work'
import { keptVoices } from './keptVoices'
import { fetchVoiceJob } from './voiceClient'
import { isVoiceFile, VOICE_SECTIONS } from './voiceJob'
import { readVoiceJobs, upsertVoiceJob } from './voiceJobs'
import type { VoiceStore } from './voiceStore'

/** The names of others, such as copies that the user has made, hold no id. */
const VOICE_FILE = /^voice_([\w-]+)\.wav$/

/**
 * Puts into the list what lies in the project's folder and is in none: it is paid for. Earlier versions had
 * their list in a browser alone, which another computer doesn't have.
 */
export async function listFoundVoices({ id: projectId, dir }: OpenProject): Promise<void> {
  const folder = joinHostPath(dir, VOICES_DIR)
  const { jobs, deleted } = keptVoices(projectId).list.get()
  const known = new Set([...jobs.filter(isVoiceFile).map(({ id }) => id), ...deleted])
  for (const name of await invokeFsReaddir(folder)) {
    const id = VOICE_FILE.exec(name)?.[1]
    if (!id || known.has(id)) continue
    const localPath = joinHostPath(folder, name)
    const createdAt = new Date((await invokeFsStat(localPath)).mtime).toISOString()
    // Whatever another list knows of it counts as later.
    const unknown = { kind: 'clone', charCount: 0, createdAt, updatedAt: '' } as const
    const job = jobs.find((one) => one.id === id)
    upsertVoiceJob(projectId, { ...unknown, ...job, id, status: 'completed', localPath })
  }
}

/** Asks the service what is known of them. Their texts may still stand in the boxes of a batch. */
export async function learnOfFoundVoices({ project, batch }: VoiceStore): Promise<void> {
  for (const { id } of readVoiceJobs(project.id).filter(({ charCount }) => charCount === 0)) {
    const answer = await fetchVoiceJob(id)
    if (answer instanceof Error) continue
    const { kind, charCount, createdAt, updatedAt } = answer
    const { boxes } = batch.get()
    const section = VOICE_SECTIONS.find((name) => boxes[name].some(({ jobId }) => jobId === id))
    const text = section && boxes[section].find(({ jobId }) => jobId === id)?.text.trim()
    // The user may have changed it since.
    const read = text?.length === charCount ? { text, section } : {}
    upsertVoiceJob(project.id, { id, kind, charCount, createdAt, updatedAt, ...read })
  }
}
