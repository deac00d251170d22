import { z } from 'zod'
import { listOf, text, textOrNull } from '../../../../common/checks'
import type { TikTokVideo } from '../../../../common/downloader'
import { shortenName, toSafeFileName } from '../../../../common/fileNames'

/** A video of a TikTok channel that the user has asked for. */
const downloadJob = z.object({
  id: text,
  videoId: text,
  /** The channel's name in addresses. */
  username: text.catch(''),
  title: text.catch(''),
  /** The address of its picture. */
  cover: text.catch(''),
  url: text.catch(''),
  savePath: text,
  status: z.enum(['queued', 'downloading', 'completed', 'failed', 'cancelled']),
  /** Of one that has failed: the reason, or else the name of the failure. */
  errorCode: textOrNull,
})
export type DownloadJob = z.infer<typeof downloadJob>

export const downloadJobs = listOf(downloadJob).catch([])

export const isActive = ({ status }: DownloadJob): boolean =>
  status === 'queued' || status === 'downloading'

/**
 * What has come of a video bears the id of its job, and is removed by that. A project may come from somebody
 * else, and must not name another file of the user's.
 */
export const hasOwnId = ({ id }: DownloadJob): boolean => z.uuid().safeParse(id).success

/** Of more, the oldest are forgotten. */
export const MOST_JOBS = 100

/**
 * What the next start of the application wants to know. Thousands of videos may still be to come, and all that is
 * kept is written anew whenever one has ended.
 */
export function jobsToKeep(latestFirst: DownloadJob[]): DownloadJob[] {
  const begun = latestFirst.findIndex(({ status }) => status !== 'queued')
  const next = begun < 0 ? latestFirst.length : begun
  return latestFirst.slice(Math.max(0, next - MOST_JOBS), next + MOST_JOBS)
}

export const asCancelled = (job: DownloadJob): DownloadJob =>
  isActive(job) ? { ...job, status: 'cancelled' } : job

const LONGEST_TITLE = 60
const LONGEST_TITLE_BYTES = 200

/** A file whose name begins with a dot is hidden, and captions of videos often do. */
const withoutDots = (title: string) => title.replace(/^[.\s]+/, '')

export function downloadFileName({ id, title }: Pick<TikTokVideo, 'id' | 'title'>): string {
  const name = shortenName(withoutDots(title), LONGEST_TITLE_BYTES, LONGEST_TITLE) || id
  return `${toSafeFileName(`${name}-${id}`)}.mp4`
}

/** Which video a file is by its name. The title may have changed since. */
export const videoIdIn = (fileName: string): string | undefined =>
  /-([^-]+)\.mp4$/.exec(fileName)?.[1]
