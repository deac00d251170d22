/*
 * Answers what the page asks about TikTok accounts, uploads and their records. The records are
 * built once from the application's data folder and shared: the uploads write to the same ledger
 * and daily counts that the rows read. Whatever needs an account's browser outside an upload goes
 * through `inBrowser`, which opens it for one question and closes it afterwards. Work that has to
 * finish without its page runs with `runToEnd`; what matters only to the page that asked runs with
 * `runForPage`.
 */
import { randomUUID } from 'node:crypto'
import { Effect } from 'effect'
import { MAX_POSTS_PER_PROFILE_PER_DAY } from '../../../common/tiktok'
import { ProjectRegistry } from '../../services/ProjectRegistry'
import { asTask, TaskState } from '../../services/TaskState'
import type { Host, Rows } from '../room'
import { withOtherPosts } from './accountCap'
import { ask, type BrowserOptions, makeBrowsers, onceMoreIfClosed } from './browser'
import { dailyPosts } from './dailyPosts'
import { TikTokError } from './errors'
import { heldVideos } from './heldVideos'
import { keptProfiles } from './keptProfiles'
import { uploadLedger } from './ledger'
import { postedVideos } from './postedVideos'
import { makePostsWindows } from './postsWindows'
import { profileFolders } from './profileFolders'
import type { Sidecar } from './sidecar'
import { siteAnswers } from './siteAnswers'
import { startedFrom } from './startedVideos'
import { makeUploads } from './upload'
import { uploadJobs } from './uploadJobs'
import { uploadPlan } from './uploadPlan'
import { uploadPowerGuard } from './uploadPower'

export function tiktokRows(host: Host) {
  const { runForPage, runToEnd, window, desktop, sender } = host
  const { appDataDir } = host.folders
  const folders = profileFolders(appDataDir, () => desktop.secrets.areProtected())
  const browsers = makeBrowsers(host, folders)
  const posts = dailyPosts(appDataDir)
  const jobs = uploadJobs(appDataDir)
  // The ledger needs the job list and the daily counts to rebuild its entries when its own file is
  // damaged, so both must exist before it.
  const ledger = uploadLedger(appDataDir, { jobs, posts })
  const plan = uploadPlan(appDataDir)
  const held = heldVideos(appDataDir)
  const profiles = keptProfiles(appDataDir)
  const postings = postedVideos(appDataDir)
  const started = startedFrom(appDataDir)
  const power = uploadPowerGuard(() => desktop.keepAwake())
  const onProgress = sender('tiktok:upload_progress')
  // These must be the same `ledger` and `posts` as the rows use, since the page learns from them
  // how an upload ended.
  const uploads = makeUploads({ browsers, ledger, posts, power, onProgress })

  /** Asks one thing of an account's browser. The end of the application closes it, too. */
  const inBrowser = <Answer>(
    options: BrowserOptions,
    question: (sidecar: Sidecar) => Promise<Answer>,
  ) => {
    // The scope holds the browser just for this question: it is released when the answer is there,
    // and also when the question fails or is cancelled.
    const asked = Effect.scoped(
      Effect.flatMap(browsers.open(options), (sidecar) => ask(() => question(sidecar))),
    )
    // Only a browser that nobody sees is asked once more after it closed. A visible one may have
    // been closed by the user, and would open again against their will.
    const asWanted = options.invisible ? onceMoreIfClosed(asked) : asked
    // A random id keeps two questions at the same time from sharing one task.
    return runForPage(asTask(randomUUID(), [], ({ untilCancelled }) => untilCancelled(asWanted)))
  }

  // Takes `inBrowser` and not `browsers`, so a window with posts is bound to a task and a scope
  // like any other question.
  const showPosts = makePostsWindows(inBrowser)

  // A row gets what the page sent and then its session, which only the upload start and the daily
  // quota use here. `jobs.read`, `profiles.read` and `postings.read` are handed over bare, so they
  // get these arguments too and must not depend on `this`.
  return {
    'tiktok:runtime_check': () => runForPage(browsers.check),
    'tiktok:profile_create_dir': ({ profileId }) => runToEnd(folders.make(profileId)),
    'tiktok:profile_delete_dir': ({ userDataDir }) => runToEnd(folders.remove(userDataDir)),
    'tiktok:profile_login': ({ language, ...profile }) =>
      inBrowser({ ...profile, invisible: false }, ({ call }) => call('login', { language })),
    'tiktok:profile_show_posts': async (profile) => {
      // Without a display the window could not be seen, so this fails before a browser is opened.
      if (!host.display) throw new TikTokError('TikTokNoDisplay')
      await showPosts(profile)
    },
    'tiktok:profile_verify': (profile) =>
      inBrowser({ ...profile, invisible: true }, ({ call }) => call('verify')),
    'tiktok:profile_logout': (profile) =>
      inBrowser({ ...profile, invisible: true }, ({ call }) => call('logout')),

    // A post goes on when its page is lost. The next one finds in the ledger what became of it.
    'tiktok:upload_start': (job, session) => runToEnd(uploads.start(job, session)),
    'tiktok:upload_cancel': ({ jobId }) =>
      runToEnd(TaskState.useSync((tasks) => void tasks.cancelTask(jobId))),
    'tiktok:window_show': async ({ jobId }) => void (await uploads.comeForward(jobId)),
    'tiktok:window_notify': ({ jobId, title, body }) =>
      desktop.notify(title, body, async () => {
        // The browser's window comes first, as TikTok may be waiting there for the user. If this
        // job has none to show, the application's own window is shown instead.
        if (!(await uploads.comeForward(jobId))) await window.show()
      }),
    'tiktok:upload_job_states': async () => ({
      active: uploads.active(),
      ledger: await ledger.read(),
    }),
    'tiktok:daily_quota': async ({ accounts = [] }, session) => ({
      limit: MAX_POSTS_PER_PROFILE_PER_DAY,
      posted: await withOtherPosts(await posts.counts(), accounts, session),
    }),
    'tiktok:jobs_list': jobs.read,
    'tiktok:jobs_save': ({ projectId, jobs: latest }) => jobs.save(projectId, latest),
    'tiktok:plan_list': ({ projectId }) => plan.read(projectId),
    'tiktok:plan_add': ({ entries }) => plan.add(entries),
    'tiktok:plan_remove': ({ ids }) => plan.remove(ids),
    'tiktok:held_list': ({ projectId }) => held.read(projectId),
    'tiktok:held_save': ({ projectId, ids }) => held.save(projectId, ids),
    'tiktok:held_note': ({ videos, isHeld }) => held.note(videos, isHeld),
    'tiktok:profiles_list': profiles.read,
    'tiktok:profiles_save': ({ profiles: latest }) => profiles.save(latest),
    'tiktok:posted_list': postings.read,
    'tiktok:posted_add': ({ posted }) => postings.add(posted),
    'tiktok:started_list': ({ projectDir }) =>
      runForPage(
        ProjectRegistry.use(({ inProject }) =>
          inProject(projectDir, () => started.read(projectDir)),
        ),
      ),
    'tiktok:started_save': ({ projectDir, videos }) =>
      runToEnd(
        ProjectRegistry.use(({ inProject }) =>
          inProject(projectDir, () => started.save(projectDir, videos)),
        ),
      ),
    'tiktok:records_damaged': async () => {
      // Only these five are asked; damage to the ledger, the daily counts or the started videos
      // doesn't show in this answer.
      const records = [jobs, plan, held, profiles, postings]
      // All are asked at once, and one that rejects makes the whole row fail.
      return (await Promise.all(records.map((record) => record.wasDamaged()))).includes(true)
    },
    'tiktok:site_answers': async () => siteAnswers(await host.tiktokSite()),
  } satisfies Rows<'tiktok'>
}
