import type { Atom } from '@xstate/store-react'
import { fileProblemIn } from '../../../common/errors'
import type { TaskResult } from '../../../common/media'
import { onHostEvent } from '../../client/ipcClient'
import { describeError, logError, reportError } from '../../client/logging'
import { baseName } from '../../kit/format'
import { versionOf } from '../fileVersion'
import { tellMade, tellSavedOnce } from '../madeFiles'
import { newsOf } from '../workNews'
import type { LatestExport } from './latestExport'
import {
  type ExportedVideo,
  type ExportFailure,
  type ExportRun,
  unfinishedExports,
  type VideoExport,
} from './videoExport'

/** What the host answers for a file that it was to write; `cause` where it gave no answer. */
type FileResult = Omit<TaskResult, 'task_id'> & { cause?: unknown }

interface ExportJob<Video> {
  /**
   * Has the host make the file of a video, or several of them. It can cancel only what it has begun, so
   * whoever prepares something first looks at `run` before asking it.
   */
  make(video: Video, taskId: string): Promise<FileResult | FileResult[]>
  /** Of all that the user has chosen for a video; absent where each export is made anew. */
  recipeOf?(video: Video): string
  /** How many files a video becomes; one, unless told. */
  countFiles?(video: Video): number
  /** Called when a video has failed as a whole. */
  reportFailure?(video: Video, error: unknown): void
  /** Whether the videos after one that fails are left alone. */
  stopsAtFailure?: boolean
}

/** Exports these videos, unless others are being exported. */
export async function exportVideos<Video extends ExportedVideo>(
  own: VideoExport<Video>,
  videos: Video[],
  job: ExportJob<Video>,
): Promise<void> {
  if (!beginExport(own, videos)) return
  endExport(own, videos.length, await makeFiles(own, videos, job))
}

/** For whoever has something to do before the first file is made. False where nothing may begin. */
export function beginExport<Video>({ run, summary }: VideoExport<Video>, videos: Video[]): boolean {
  if (run.get() || videos.length === 0) return false
  summary.set(null)
  const files = { done: 0, total: videos.length }
  run.set({ videos, done: 0, files, taskId: crypto.randomUUID(), isCancelled: false })
  return true
}

interface Made {
  /** The paths of the files, by the videos from which they were made. */
  made: string[][]
  failures: ExportFailure[]
}

/** Makes what is to become of these videos, one after the other, until the user cancels it. */
export async function makeFiles<Video extends ExportedVideo>(
  { run, changeEach, folder }: VideoExport<Video>,
  videos: Video[],
  job: ExportJob<Video>,
): Promise<Made> {
  const { make, recipeOf, countFiles = () => 1, reportFailure = logFailure } = job
  const made: string[][] = []
  const failures: ExportFailure[] = []
  const total = videos.reduce((files, video) => files + countFiles(video), 0)
  const isCancelled = () => run.get()?.isCancelled
  const remember = (path: string, exported?: LatestExport) =>
    changeEach((video) => (video.path === path ? { ...video, exported } : video))

  for (const [done, video] of videos.entries()) {
    const { path, baseName: name = baseName(path) } = video
    const source = await versionOf(path).catch(() => null)
    if (isCancelled()) break
    const taskId = crypto.randomUUID()
    const files = { done: made.flat().length, total }
    run.set({ videos, done, files, taskId, isCancelled: false })
    remember(path) // what was made of it before is being replaced
    const tell = tellSavedOnce()
    const stopFollowing = followSaved(run, taskId, tell)
    const result = await make(video, taskId).catch(withoutAnswer).finally(stopFollowing)
    const results = [result].flat()
    const paths = results.flatMap(({ success, output_path }) => (success ? output_path : []))
    tell(paths)
    if (paths.length > 0) made.push(paths)
    if (folder) unfinishedExports.add(paths)
    if (paths.length === results.length) {
      if (source && recipeOf) remember(path, { recipe: recipeOf(video), source, files: paths })
      continue
    }
    if (isCancelled()) break
    const problem = results.find((file) => file.problem)?.problem
    if (Array.isArray(result)) {
      const parts = { failed: results.length - paths.length, total: results.length }
      failures.push({ path, name, parts, problem })
    } else {
      failures.push({ path, name, problem })
      reportFailure(video, result.cause ?? new Error(result.error ?? ''))
    }
    if (job.stopsAtFailure) break
  }
  return { made, failures }
}

/** Until the returned function is called, counts and tells the files that a video of several has become so far. */
function followSaved<Video>(
  run: Atom<ExportRun<Video> | null>,
  taskId: string,
  tell: (paths: string[]) => void,
) {
  const before = run.get()?.files.done ?? 0
  return onHostEvent('ffmpeg:progress', ({ task_id, files_done = 0, file_path }) => {
    if (task_id !== taskId) return
    if (file_path) tell([file_path])
    const running = run.get()
    const done = before + files_done
    if (!running || running.files.done === done) return
    run.set({ ...running, files: { ...running.files, done } })
  })
}

const withoutAnswer = (cause: unknown): FileResult => ({
  output_path: '',
  success: false,
  error: describeError(cause),
  cause,
  problem: fileProblemIn(cause),
})

function logFailure({ path }: ExportedVideo, error: unknown) {
  logError(`[export] failed (${path}): ${describeError(error)}`)
  reportError('export_failed', error)
}

/** Tells the user what came of it, and whoever goes on with the files. */
export function endExport<Video>(
  { run, summary, news, folder }: VideoExport<Video>,
  total: number,
  { made, failures }: Made,
): void {
  const ended = run.get()
  const done = made.length
  const paths = made.flat()
  // Of a video of several files, those that were made before a cancel are there too.
  const files = Math.max(paths.length, ended?.files.done ?? 0)
  const missing = ended?.isCancelled ? ended.files.total - files : undefined
  const earlier = folder ? unfinishedExports.in(folder) : []
  if (folder && !missing && done + failures.length >= total) unfinishedExports.end(folder)
  if (done > 0 || failures.length > 0 || missing) {
    const isComplete = done === total && failures.length === 0
    summary.set({ total, done, files, paths, earlier, missing, failures, isComplete })
  }
  const failed = Math.max(failures.length, total - done) // those after a failure may have been left alone
  news.set(ended?.isCancelled ? {} : newsOf('exported', paths.length, failed))
  run.set(null)
  tellMade(paths)
}
