/*
 * Runs upload jobs through a browser's sidecar and keeps the ledger and the daily counts in step
 * with what it reports. A job takes its place among the active ones, is checked against the
 * ledger, the daily caps and the disk, and only then opens a browser. Around the click the order
 * is strict: the sidecar announces it, the daily posts and the ledger take it down, and then the
 * press is confirmed. A click in the ledger without an end therefore stops any later try, as the
 * video may be out already.
 */
import { Deferred, Effect } from 'effect'
import {
  type ApiSession,
  MAX_POSTS_PER_PROFILE_PER_DAY,
  type UploadProgress,
  type UploadStartRequest,
} from '../../../common/tiktok'
import { CancelledError } from '../../lib/errors'
import { exists } from '../../lib/files'
import { inFolder } from '../../lib/whileAnswering'
import { asTask, type Task } from '../../services/TaskState'
import { checkAccountDailyCap, claimAccountDailySlot, dailyLimitReached } from './accountCap'
import { ask, type Browsers, onceMoreIfClosed } from './browser'
import type { DailyPosts } from './dailyPosts'
import { TikTokError } from './errors'
import type { UploadLedger } from './ledger'
import type { SidecarEvent } from './protocol'
import type { Sidecar } from './sidecar'
import type { uploadPowerGuard } from './uploadPower'
import { createUploadTracker, type UploadTracker } from './uploadTracker'

interface Surroundings {
  browsers: Browsers
  ledger: UploadLedger
  posts: DailyPosts
  power: ReturnType<typeof uploadPowerGuard>
  onProgress: (progress: UploadProgress) => void
}

/**
 * What one job hands from step to step. The map is the one that all jobs share, so a sidecar put
 * into it can be reached from outside.
 */
interface Upload extends Surroundings {
  job: UploadStartRequest
  session: ApiSession
  task: Task
  tracker: UploadTracker
  active: Map<string, Sidecar | null>
}

/** Once its browser is gone, a sidecar has this long to say what became of the upload. */
const LONGEST_SILENCE = '20 seconds'

/** Posts videos, each once. An upload goes on when the page is lost, and is cancelled as tasks are. */
export function makeUploads(surroundings: Surroundings) {
  /** The jobs that are running. Each has its browser's sidecar as soon as there is one. */
  const active = new Map<string, Sidecar | null>()
  // The place is given back when the scope closes, however the job ends. A second start with the
  // same id fails while acquiring, so its release never runs and the first job keeps its entry.
  // The look into the map happens at the call, which is why start defers that.
  const alone = (jobId: string) =>
    Effect.acquireRelease(
      active.has(jobId)
        ? Effect.fail(new TikTokError('TikTokProfileLocked'))
        : Effect.sync(() => active.set(jobId, null)),
      () => Effect.sync(() => active.delete(jobId)),
    )
  return {
    active: () => [...active.keys()],

    /** Brings the window of a job forward in which TikTok waits for the user. Answers false where it doesn't. */
    async comeForward(jobId: string) {
      // An unknown job, one without a sidecar yet and a call that fails all come out as false.
      const answer = active.get(jobId)?.call('come_forward')
      return (await answer?.catch(() => false)) === true
    },

    // The tracker starts at the call, before the returned effect runs. Cancelling is turned into
    // TikTokAborted ahead of the taps, so tracker and caller get the same error.
    start(job: UploadStartRequest, session: ApiSession) {
      const tracker = createUploadTracker(job.jobId, propsOf(job))
      tracker.started()
      return asTask(job.jobId, [], (task) =>
        Effect.scoped(
          Effect.andThen(
            Effect.suspend(() => alone(job.jobId)),
            post({ ...surroundings, job, session, task, tracker, active }),
          ),
        ),
      ).pipe(
        Effect.mapError((error) =>
          error instanceof CancelledError ? new TikTokError('TikTokAborted') : error,
        ),
        Effect.tap(() => Effect.sync(() => tracker.success())),
        Effect.tapError((error) => Effect.sync(() => tracker.failure(error))),
      )
    },
  }
}

const post = Effect.fnUntraced(function* (upload: Upload) {
  const { job, task, ledger, power } = upload
  // An effect and not a value: each use reads the ledger anew, which the condition for a second
  // try depends on.
  const known = Effect.map(ask(ledger.read), (uploads) => uploads[job.jobId])

  const earlier = yield* known
  // The earlier address is given back without opening a browser; it is null where none was found.
  if (earlier?.phase === 'completed') return { postUrl: earlier.postUrl }
  if (earlier?.phase === 'post_clicked') {
    return yield* Effect.fail(new TikTokError('TikTokUploadFailed', 'It may be posted already.'))
  }
  yield* task.untilCancelled(checkWhetherMayPost(upload))

  // Belongs to the outer scope of the job, not to the one around postInBrowser, so it is held
  // through a second try as well.
  yield* Effect.acquireRelease(Effect.sync(power.acquireUploadPower), () =>
    Effect.sync(power.releaseUploadPower),
  )
  // Read after a try has ended. A job with no entry counts as not clicked; once the click is
  // noted, another try could post the video twice.
  const isNotClicked = Effect.map(known, (latest) => latest?.phase !== 'post_clicked')
  return yield* onceMoreIfClosed(Effect.scoped(postInBrowser(upload)), isNotClicked)
})

const postInBrowser = Effect.fnUntraced(function* (upload: Upload) {
  const { job, task, browsers, onProgress, tracker, active } = upload
  const { jobId, userDataDir, proxy } = job
  tracker.step('launching')
  onProgress({ jobId, status: 'launching', progress: 0, errorCode: null })
  const sidecar = yield* task.untilCancelled(browsers.open({ userDataDir, proxy, invisible: true }))
  // From here on comeForward can reach the window. A second try puts its own sidecar in place of
  // the first.
  active.set(jobId, sidecar)
  return yield* postWith(sidecar, upload)
})

const checkWhetherMayPost = Effect.fnUntraced(function* (upload: Upload) {
  const { job, session, posts, tracker } = upload
  const posted = yield* ask(() => posts.jobsOf(job.profileId))
  if (!posted.includes(job.jobId)) {
    // one that TikTok has refused counts already
    tracker.step('account_cap_check')
    yield* ask(() => checkAccountDailyCap(session, job.tiktokUsername))
    // This job isn't in the list yet, so a list that has just reached the limit leaves no room for
    // it.
    if (posted.length >= MAX_POSTS_PER_PROFILE_PER_DAY) {
      return yield* Effect.fail(dailyLimitReached(posted.length, MAX_POSTS_PER_PROFILE_PER_DAY))
    }
  }
  tracker.step('file_check')
  if (!(yield* inFolder(job.videoPath, () => exists(job.videoPath)))) {
    const message = `Video file not found: ${job.videoPath}`
    return yield* Effect.fail(new TikTokError('TikTokUploadFailed', message, 'FILE_GONE'))
  }
})

/** From the click on, cancelling ends nothing: the sidecar waits for what TikTok answers. */
const postWith = Effect.fnUntraced(function* (sidecar: Sidecar, upload: Upload) {
  const { jobId, tiktokUsername, tiktokUserId, videoPath, caption, settings, isQuiet } = upload.job
  const browserGone = Deferred.makeUnsafe<void>()
  // Listens before the call goes out, so that no event of this upload is missed.
  const notes = followUpload(sidecar, upload, () => Deferred.doneUnsafe(browserGone, Effect.void))

  const answer = sidecar.call('upload', {
    jobId,
    tiktokUsername,
    tiktokUserId,
    videoPath,
    caption,
    settings,
    isQuiet,
  })
  const answered = ask(() => answer)
  // Asks the sidecar to stop, but still waits for the same answer as before: if Post was pressed
  // first, the job can yet end as posted.
  const cancelled = Effect.suspend(() => {
    sidecar.call('cancel').catch(() => {})
    return answered
  })
  // Wins the race only if the browser has gone and the answer stays away for the whole time after
  // that; otherwise a silent sidecar would hold the job forever.
  const silence = Deferred.await(browserGone).pipe(
    Effect.andThen(Effect.sleep(LONGEST_SILENCE)),
    Effect.andThen(Effect.fail(new TikTokError('TikTokBrowserClosed'))),
  )
  // The notes are waited for before the error is chosen. By then a failed note is known, and it
  // replaces the abort that it has itself brought about.
  return yield* upload.task.untilCancelled(answered).pipe(
    Effect.catch((error) => (error instanceof CancelledError ? cancelled : Effect.fail(error))),
    Effect.raceFirst(silence),
    Effect.ensuring(Effect.promise(notes.written)),
    Effect.mapError((error) => notes.failure() ?? error),
  )
})

/** Takes down what the sidecar tells of an upload, and lets it press Post once that is on the disk. */
function followUpload(sidecar: Sidecar, upload: Upload, onClose: () => void) {
  const { job, session, task, ledger, posts, tracker, onProgress } = upload
  const { jobId, profileId, tiktokUsername } = job
  let written = Promise.resolve()
  let failure: Error | undefined

  // Without confirm_post the sidecar doesn't press, so leaving early for a cancelled task means
  // that nothing is posted and nothing has to be noted.
  async function noteClick() {
    if (task.isCancelled()) return
    try {
      await posts.record(profileId, jobId)
      await ledger.noteClick(jobId)
    } catch (error) {
      // The job was counted before the ledger was written. If either fails, the count is taken
      // back and the sidecar is told to stop, since a press without a note could be repeated
      // later.
      failure = error as Error
      void posts.withdraw(profileId, jobId)
      sidecar.call('cancel').catch(() => {})
      return
    }
    // Not waited for, so that claiming the slot doesn't hold up the press.
    void claimAccountDailySlot(session, tiktokUsername, jobId)
    sidecar.call('confirm_post', { jobId }).catch(() => {}) // the upload fails with it
  }

  sidecar.listen((told: SidecarEvent) => {
    if (told.event === 'close') return onClose()
    if (told.params.jobId !== jobId) return
    if (told.event === 'diag') return tracker.setDiagnostics(told.params)
    if (told.event === 'progress') {
      tracker.step(told.params.status)
      return onProgress(told.params)
    }
    const { phase, postUrl } = told.params
    if (phase === 'post_clicked') tracker.note({ post_attempted: true })
    // Each note waits for the one before. An end that arrives while the click is still being
    // written comes after it, and the ledger isn't left at post_clicked.
    written = written.then(() =>
      phase === 'post_clicked' ? noteClick() : ledger.noteEnd(jobId, phase, postUrl),
    )
  })
  // Functions, because both variables change during the upload; values taken here would be those
  // from before the first event.
  return { written: () => written, failure: () => failure }
}

/**
 * Tells only whether there is a proxy or a caption, not what they are. A caption of nothing but
 * spaces counts as none.
 */
const propsOf = ({ proxy, caption, settings }: UploadStartRequest) => ({
  has_proxy: proxy !== null,
  has_caption: caption.trim() !== '',
  when_to_post: settings.whenToPost.kind,
  allow_comment: settings.allowComment,
  allow_reuse: settings.allowReuse,
  disclose_content: settings.discloseContent,
  ai_generated: settings.aiGenerated,
})
