import { z } from 'zod'
import { listOf, settings, text } from '../../../../common/checks'
import { parseJsonOrNull } from '../../../../common/parseJsonOrNull'
import { recall } from '../../../kit/remember'
import { type VoiceJob, voiceJob } from './voiceJob'

/** All voices that a project has had made, as it keeps them. */
export interface VoiceList {
  /** The latest first. */
  jobs: VoiceJob[]
  /** The ids of those that the user has deleted: what comes late doesn't bring them back. */
  deleted: string[]
}

const jobs = listOf<VoiceJob>(voiceJob.loose()).catch([]) // other versions may have stored more
const deleted = listOf(text).catch([])

/** Earlier versions kept only those with the project that were still to come. */
export const voiceList: z.ZodType<VoiceList> = z.preprocess(
  (stored) => (Array.isArray(stored) ? { jobs: stored } : stored),
  settings({ jobs, deleted }),
)

/** Of a voice that both know, the later state counts. */
export function joined(one: VoiceList, other: VoiceList): VoiceList {
  const deleted = new Set([...one.deleted, ...other.deleted])
  const jobs = new Map<string, VoiceJob>()
  for (const job of [...one.jobs, ...other.jobs]) {
    const known = jobs.get(job.id)
    if (!deleted.has(job.id) && !(known && known.updatedAt >= job.updatedAt)) jobs.set(job.id, job)
  }
  const latestFirst = [...jobs.values()].sort((a, b) => b.createdAt.localeCompare(a.createdAt))
  return { jobs: latestFirst, deleted: [...deleted] }
}

/** Earlier versions have the latest hundred in the storage of the browser. It stays as they left it. */
export function storedInBrowser(projectId: string): VoiceList {
  const stored = (name: string) =>
    parseJsonOrNull(recall(`quorvane:${name}:${projectId}`, text.catch('')))
  return {
    jobs: jobs.parse(stored('voice-jobs')),
    deleted: deleted.parse(stored('voice-jobs-deleted')),
  }
}
