import { join } from 'node:path'
import { z } from 'zod'
import { recordOf, text } from '../../../common/checks'
import { dayKeyOf } from '../../../common/tiktok'
import { keptRecord } from '../../lib/keptRecord'

/** The jobs that pressed Post, by day and profile. */
type Posts = Record<string, Record<string, string[]>>

export type DailyPosts = ReturnType<typeof dailyPosts>

const KEPT_DAYS = 3

/** Counts what each profile posts in a day. */
export function dailyPosts(appDataDir: string) {
  const file = keptRecord<Posts>(
    join(appDataDir, 'tiktok-daily-quota.json'),
    recordOf(recordOf(z.array(text))),
    {},
  )
  const today = async () => (await file.read())[dayKeyOf(new Date())] ?? {}
  return {
    read: file.read,
    /** The jobs of a profile that have posted today. */
    jobsOf: async (profileId: string) => (await today())[profileId] ?? [],
    /** How many there are, by profile. */
    counts: async () =>
      Object.fromEntries(Object.entries(await today()).map(([id, jobs]) => [id, jobs.length])),

    /** Resolves when it is on the disk. A job counts once a day. */
    record: (profileId: string, jobId: string) =>
      file.change((posts) => {
        const day = dayKeyOf(new Date())
        const jobs = posts[day]?.[profileId] ?? []
        if (profileId === '' || jobs.includes(jobId)) return posts
        return latestDays({ ...posts, [day]: { ...posts[day], [profileId]: [...jobs, jobId] } })
      }),

    /** Post was not pressed after all. */
    withdraw: (profileId: string, jobId: string) =>
      file.note((posts) => {
        const day = dayKeyOf(new Date())
        const jobs = posts[day]?.[profileId] ?? []
        const others = jobs.filter((id) => id !== jobId)
        return { ...posts, [day]: { ...posts[day], [profileId]: others } }
      }),
  }
}

const latestDays = (posts: Posts) =>
  Object.fromEntries(
    Object.entries(posts)
      .sort(([one], [other]) => (one < other ? -1 : 1))
      .slice(-KEPT_DAYS),
  )
