/*
 * Stands in for the host in everything the posting workflow asks of it. The answers read and
 * change one shared object, tiktokHost, so a scene or test sets that object up with
 * resetTikTokHost and then sees the effect of its own saves. No video is posted: an upload reports
 * some progress and then ends as the post function says.
 */
import type {
  StartedVideos,
  TikTokRuntimeStatus,
  UploadJob,
  UploadPlanEntry,
} from '../../../../common/tiktok'
import { type answers, hostState, sendHostEvent } from '../../../gallery/fakeHost'
import { sampleFilm } from '../../../gallery/sampleData'
import type { ComposeDraft } from '../work/composeDraft'

export const READY = {
  ready: true,
  path: '/usr/bin/chrome',
  version: 'chrome',
  standIn: false,
  hasDisplay: true,
}

/**
 * The copies made of this are shallow and share its lists and records. The answers below therefore
 * put new ones in their place instead of changing them, or a reset would not bring back the empty
 * state.
 */
const UNTOUCHED = {
  runtime: READY as TikTokRuntimeStatus,
  /** By accounts. */
  drafts: {} as Record<string, ComposeDraft>,
  /** The paths of videos with a voice made by AI. */
  aiSpeech: [] as string[],
  jobs: [] as UploadJob[],
  plan: [] as UploadPlanEntry[],
  /** By computers. */
  started: {} as Record<string, StartedVideos>,
  /** Posts of today, by accounts. */
  posted: {} as Record<string, number>,
  isOnline: true,
  asksPerson: false,
  /** What posting comes to; at first it never ends. */
  post: (): Promise<{ postUrl: string | null }> => new Promise(() => {}),
}

/** A project whose videos are posted, and how that goes. */
export const tiktokHost = { ...UNTOUCHED }

/**
 * Fills the same object again rather than making a new one, since the answers hold on to it. The
 * untouched values go in first, so a field that is not given loses what the last scene had set.
 */
export const resetTikTokHost = (own: Partial<typeof tiktokHost> = {}) =>
  Object.assign(tiktokHost, UNTOUCHED, own)

/**
 * Any other draft name gets null, as if nothing had been saved under it.
 */
const readDraft = ({ name }: { name: string }) =>
  name === 'tiktok-compose'
    ? JSON.stringify({ version: 3, drafts: tiktokHost.drafts, selectedTab: null })
    : null

export const tiktokAnswers: typeof answers = {
  'tiktok:runtime_check': async () => tiktokHost.runtime,
  'draft:load': readDraft,
  'draft:look': readDraft,
  // A path missing from the host's files is still answered, but with 0 in place of 14.
  probe_media: ({ filePath }) => ({
    ...sampleFilm(filePath, hostState.files.has(filePath) ? 14 : 0),
    has_ai_speech: tiktokHost.aiSpeech.includes(filePath),
  }),
  'tiktok:jobs_list': () => ({ [hostState.projects[0]?.id ?? '']: tiktokHost.jobs }),
  'tiktok:jobs_save'({ jobs }) {
    tiktokHost.jobs = jobs
  },
  'tiktok:plan_list': () => tiktokHost.plan,
  'tiktok:plan_add'({ entries }) {
    // Builds a new list, so the empty one in UNTOUCHED stays empty.
    tiktokHost.plan = [...tiktokHost.plan, ...entries]
    return tiktokHost.plan
  },
  'tiktok:plan_remove'({ ids }) {
    tiktokHost.plan = tiktokHost.plan.filter(({ id }) => !ids.includes(id))
  },
  'tiktok:started_list': () => ({
    here: 'here',
    videos: tiktokHost.started,
    isShared: 'there' in tiktokHost.started,
    isUnread: false,
    earlier: {},
  }),
  'tiktok:started_save'({ videos }) {
    // Replaces only the record of this computer and keeps those of others, such as "there", on
    // which isShared depends.
    tiktokHost.started = { ...tiktokHost.started, here: videos }
  },
  'tiktok:records_damaged': () => false,
  'tiktok:site_answers': () => tiktokHost.isOnline,
  'tiktok:daily_quota': () => ({ limit: 20, posted: tiktokHost.posted }),
  'tiktok:upload_job_states': () => ({ active: [], ledger: {} }),
  'tiktok:upload_start'({ jobId }) {
    // Sent before the result is returned, so an upload shows as under way at 40 even when post
    // never ends.
    sendHostEvent('tiktok:upload_progress', {
      jobId,
      status: 'uploading',
      progress: 40,
      errorCode: tiktokHost.asksPerson ? 'TikTokPersonNeeded' : null,
    })
    return tiktokHost.post()
  },
  'tiktok:upload_cancel': () => undefined,
  'tiktok:window_show': () => undefined,
  'tiktok:window_notify': () => undefined,
  'tiktok:profile_show_posts': () => undefined,
  'drive:source_key': ({ filePath }) => `${filePath}:1:1`,
}
