/*
 * Puts a global `api` in place whose `invoke` answers each channel from the fields of one `host`
 * object. Tests fill these fields to arrange a situation, and read them to see what was saved or
 * asked for. An entry in `host.answers` goes before the built-in answer of its channel. Drafts
 * also remember what was last read through `draft:load`, so that saving over a text changed in
 * between fails. An upload is noted as started, waits for `host.post`, and only then reaches the
 * ledger and the count of the day.
 */
import { vi } from 'vitest'
import type { ChannelArgs, ChannelName } from '../../common/channels'
import {
  dayKeyOf,
  type PostedVideos,
  type StartedVideos,
  type TikTokProfile,
  type UploadJob,
  type UploadLedgerEntry,
  type UploadPlanEntry,
  type UploadStartRequest,
} from '../../common/tiktok'
import { failure } from '../gallery/fakeTasks'

/**
 * With `never` as the argument, handlers that take quite different arguments fit into one record.
 */
type Answers = Partial<Record<ChannelName, (args: never) => unknown>>

interface Draft {
  projectDir: string
  name: string
}

/** A host that posts at once, and keeps what it is given as long as the test lasts. */
export function stubTikTokHost() {
  const folder = `/shop ${crypto.randomUUID()}`
  const host = {
    /** The page remembers files and folders, so each test has its own. */
    project: { id: folder, dir: folder },
    otherProjects: [] as { id: string }[],
    /** By their names; those of other projects by their folders as well. */
    drafts: new Map<string, string>(),
    jobs: {} as Record<string, UploadJob[]>,
    plan: [] as UploadPlanEntry[],
    held: {} as Record<string, string[]>,
    ledger: {} as Record<string, UploadLedgerEntry>,
    active: [] as string[],
    /** All that were asked for, in this order. */
    started: [] as UploadStartRequest[],
    /** By day and profile. */
    posted: {} as Record<string, Record<string, number>>,
    notices: [] as string[],
    profiles: null as TikTokProfile[] | null,
    postedVideos: null as PostedVideos | null,
    /** What was started from the project, by computers. */
    starts: {} as Record<string, StartedVideos>,
    /** The same as earlier versions have noted it. */
    earlier: {} as StartedVideos,
    /** Whether TikTok can be reached. */
    isOnline: true,
    /** What becomes of a post; it may fail or wait. */
    post: async (_job: UploadStartRequest): Promise<void> => {},
    /** Answers in place of the others. */
    answers: {} as Answers,
    // Leaves a job between start and end, with no address. An upload of the same job that
    // completes later overwrites the entry.
    noteClick(jobId: string) {
      host.ledger[jobId] = { phase: 'post_clicked', postUrl: null, updatedAt: Date.now() }
    },
  }
  /** The drafts as they were last read or written here. */
  const known = new Map<string, string | null>()
  // Draft "A" of this project has the key "A"; that of a project in `/other` has "/other A", so
  // equal names don't meet.
  const keyOf = ({ projectDir, name }: Draft) =>
    projectDir === host.project.dir ? name : `${projectDir} ${name}`
  // Without an id, the plan of all projects.
  const planOf = (projectId?: string) =>
    host.plan.filter((entry) => projectId === undefined || entry.projectId === projectId)
  const answers: Answers = {
    list_projects: () => [host.project, ...host.otherProjects],
    'draft:load'(draft: Draft) {
      // A missing draft is remembered as null. `draft:look` remembers nothing, so a look alone
      // doesn't permit a later overwrite.
      const text = host.drafts.get(keyOf(draft)) ?? null
      known.set(keyOf(draft), text)
      return text
    },
    'draft:look': (draft: Draft) => host.drafts.get(keyOf(draft)) ?? null,
    'draft:save'({ text, ...draft }: Draft & { text: string }) {
      const [key, there] = [keyOf(draft), host.drafts.get(keyOf(draft))]
      // A text that is already there may be replaced if it is the one last read or written here,
      // or equals the new one. After loading "a", with "b" put there by the test, saving "c"
      // throws while saving "b" passes. A draft that doesn't exist can be saved without having
      // been loaded.
      if (there !== undefined && there !== text && there !== known.get(key)) {
        throw failure('ChangedElsewhereError', draft.name)
      }
      host.drafts.set(key, text)
      // Without this, a second save in a row would be taken for a conflict with the first.
      known.set(key, text)
    },
    'drive:source_key': ({ filePath }: { filePath: string }) => `${folder}${filePath}:1:1`,
    probe_media: () => ({ duration_secs: 10, width: 1080, height: 1920 }),
    'tiktok:jobs_list': () => structuredClone(host.jobs),
    'tiktok:jobs_save'({ projectId, jobs }: { projectId: string; jobs: UploadJob[] }) {
      // Copied here and again when listed, so that neither side sees changes the other makes to
      // its objects without saving.
      host.jobs[projectId] = structuredClone(jobs)
    },
    'tiktok:plan_list': ({ projectId }: { projectId?: string }) => planOf(projectId),
    'tiktok:plan_add'({ entries }: { entries: UploadPlanEntry[] }) {
      // An entry with a known id replaces the old one and moves to the end. The answer holds the
      // plan of this test's own project only, whatever project the entries belong to.
      const others = host.plan.filter(({ id }) => entries.every((entry) => entry.id !== id))
      host.plan = [...others, ...entries]
      return planOf(folder)
    },
    'tiktok:plan_remove'({ ids }: { ids: string[] }) {
      host.plan = host.plan.filter(({ id }) => !ids.includes(id))
    },
    'tiktok:held_list': ({ projectId }: { projectId: string }) => host.held[projectId] ?? [],
    'tiktok:held_save'({ projectId, ids }: { projectId: string; ids: string[] }) {
      host.held[projectId] = ids
    },
    'tiktok:held_note'({ videos, isHeld }: ChannelArgs<'tiktok:held_note'>[0]) {
      for (const { projectId, id } of videos) {
        // The id is taken out in either case, so holding a video twice still lists it once.
        const others = (host.held[projectId] ?? []).filter((other) => other !== id)
        host.held[projectId] = isHeld ? [...others, id] : others
      }
    },
    'tiktok:profiles_list': () => host.profiles,
    'tiktok:profiles_save'({ profiles }: { profiles: TikTokProfile[] }) {
      host.profiles = profiles
    },
    'tiktok:posted_list': () => host.postedVideos,
    'tiktok:posted_add'({ posted }: { posted: PostedVideos }) {
      // Spreading null adds nothing, so the first call needs no case of its own. New entries win
      // over old ones with the same key.
      host.postedVideos = { ...host.postedVideos, ...posted }
    },
    'tiktok:started_list': () =>
      structuredClone({
        here: 'here',
        videos: host.starts,
        isShared: Object.keys(host.starts).some((computer) => computer !== 'here'),
        isUnread: false,
        earlier: host.earlier,
      }),
    'tiktok:started_save'({ videos }: { videos: StartedVideos }) {
      // Replaces all that this computer has noted; nothing is merged.
      host.starts.here = videos
    },
    'tiktok:records_damaged': () => false,
    'tiktok:site_answers': () => host.isOnline,
    'tiktok:daily_quota': () => ({ limit: 20, posted: host.posted[dayKeyOf(new Date())] ?? {} }),
    'tiktok:upload_job_states': () => ({ active: host.active, ledger: host.ledger }),
    // The job is noted before the wait, so `started` also has posts that fail or still hang. If
    // `host.post` rejects, the ledger and the count stay as they were, and the error goes to the
    // caller.
    async 'tiktok:upload_start'(job: UploadStartRequest) {
      host.started.push(job)
      await host.post(job)
      host.ledger[job.jobId] = { phase: 'completed', postUrl: null, updatedAt: Date.now() }
      // The day is read after the wait, so a post counts for the time at which it ends. A
      // profile's first post of a day turns a missing count into 1.
      const day = dayKeyOf(new Date())
      const posted = host.posted[day] ?? {}
      host.posted[day] = { ...posted, [job.profileId]: (posted[job.profileId] ?? 0) + 1 }
      return { postUrl: `https://www.tiktok.com/${job.jobId}` }
    },
  }
  const api = {
    serviceAddress: location.origin,
    // Being async, it turns what an answer throws into a rejection. A channel without an answer
    // gives undefined.
    async invoke(channel: ChannelName, args: never) {
      return (host.answers[channel] ?? answers[channel])?.(args)
    },
    // No event ever comes, but the caller gets a function to unsubscribe with.
    on: () => () => {},
    fs: { exists: async () => true, stat: async () => ({ size: 1, mtime: 1 }) },
    notify: { show: async (title: string) => void host.notices.push(title) },
  }
  vi.stubGlobal('api', api)
  // It has to be this very object, not a copy: the answers read and reassign fields of `host`, and
  // a copy would miss that.
  return Object.assign(host, { api })
}
