import { type Atom, createAtom } from '@xstate/store-react'
import { fileProblemIn } from '../../../common/errors'
import type { FileProblem, TaskResult } from '../../../common/media'
import { invokeCancelTask, onHostEvent } from '../../client/ipcClient'
import { describeError, inBackground, logError, reportError } from '../../client/logging'
import { baseName } from '../../kit/format'
import type { VideoFault } from '../../media/videoFiles'
import { versionOf } from '../fileVersion'
import { tellMade } from '../madeFiles'
import type { LatestExport } from './latestExport'

export interface ExportedVideo {
  path: string
  /** The user knows it by this name, or else by that of its file. */
  baseName?: string
  exported?: LatestExport
}

/** Videos are exported one after the other. */
export interface ExportRun<Video = ExportedVideo> {
  /** As they were when it began. */
  videos: Video[]
  /** How many of them are finished. */
  done: number
  /** How many files are saved, of all that the videos become. */
  files: { done: number; total: number }
  /** The host's name for the work on the next one. */
  taskId: string
  isCancelled: boolean
}

/** A video from which not everything was made. */
export interface ExportFailure {
  path: string
  name: string
  /** Of the files that it was to become; absent where it has failed as a whole. */
  parts?: { failed: number; total: number }
  problem?: FileProblem
  /** Why it was left out. */
  fault?: VideoFault
}

/** What came of an export. */
export interface ExportSummary {
  /** How many videos were to be exported. */
  total: number
  /** From how many something was made. */
  done: number
  /** How many files that are. */
  files: number
  /** Where they are. */
  paths: string[]
  /** How many files were still missing when the user cancelled it. */
  missing?: number
  failures: ExportFailure[]
  /** Everything was made that the user wanted. */
  isComplete: boolean
}

/** The export of an area, and what came of the last one. */
export interface VideoExport<Video> {
  run: Atom<ExportRun<Video> | null>
  /** Null when there was none since the videos last changed. */
  summary: Atom<ExportSummary | null>
  /** The user has not seen yet how the last one went. */
  hasNews: Atom<boolean>
  /** Changes the videos of the area's list, as that is by then. */
  changeEach(change: (video: Video) => Video): void
}

export const makeVideoExport = <Video>(
  changeEach: VideoExport<Video>['changeEach'],
): VideoExport<Video> => ({
  run: createAtom<ExportRun<Video> | null>(null),
  summary: createAtom<ExportSummary | null>(null),
  hasNews: createAtom(false),
  changeEach,
})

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
  { run, changeEach }: VideoExport<Video>,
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
    const stopCounting = countSaved(run, taskId)
    const result = await make(video, taskId).catch(withoutAnswer).finally(stopCounting)
    const results = [result].flat()
    const paths = results.flatMap(({ success, output_path }) => (success ? output_path : []))
    if (paths.length > 0) made.push(paths)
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

/** Until the returned function is called, counts the files that a video of several has become so far. */
function countSaved<Video>(run: Atom<ExportRun<Video> | null>, taskId: string) {
  const before = run.get()?.files.done ?? 0
  return onHostEvent('ffmpeg:progress', ({ task_id, files_done = 0 }) => {
    const running = run.get()
    const done = before + files_done
    if (!running || task_id !== taskId || running.files.done === done) return
    run.set({ ...running, files: { ...running.files, done } })
  })
}

const withoutAnswer = (cause: unknown): FileResult => ({
  ...{ output_path: '', success: false, error: describeError(cause), cause },
  problem: fileProblemIn(cause),
})

function logFailure({ path }: ExportedVideo, error: unknown) {
  logError(`[export] failed (${path}): ${describeError(error)}`)
  reportError('export_failed', error)
}

/** Tells the user what came of it, and whoever goes on with the files. */
export function endExport<Video>(
  { run, summary, hasNews }: VideoExport<Video>,
  total: number,
  { made, failures }: Made,
): void {
  const ended = run.get()
  const done = made.length
  const paths = made.flat()
  // Of a video of several files, those that were made before a cancel are there too.
  const files = Math.max(paths.length, ended?.files.done ?? 0)
  const missing = ended?.isCancelled ? ended.files.total - files : undefined
  if (done > 0 || failures.length > 0 || missing) {
    const isComplete = done === total && failures.length === 0
    summary.set({ total, done, files, paths, missing, failures, isComplete })
  }
  hasNews.set(true)
  run.set(null)
  tellMade(paths)
}

/** What has just been edited is not exported yet. What went wrong stays until it is read. */
export function endSummary<Video>({ summary }: VideoExport<Video>): void {
  if (summary.get()?.isComplete) summary.set(null)
}

/** Work of the host that the user may cancel. */
export interface HostTask {
  taskId: string
  isCancelled: boolean
}

/** Ends what runs. What it has saved so far stays. */
export function cancelRun<Run extends HostTask>(run: Atom<Run | null>): void {
  const running = run.get()
  if (!running || running.isCancelled) return
  run.set({ ...running, isCancelled: true })
  inBackground(invokeCancelTask(running.taskId))
}

/** For the `phase` of an area's work, which may be busy with something else. */
export function exportPhase<Video>({ run, summary }: VideoExport<Video>, isOtherBusy = false) {
  if (isOtherBusy || run.get()) return 'busy'
  // The user is to read what went wrong when they come back.
  return summary.get()?.failures.length ? 'settling' : 'idle'
}
