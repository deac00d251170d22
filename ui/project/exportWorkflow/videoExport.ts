import { type Atom, createAtom } from '@xstate/store-react'
import { text } from '../../../common/checks'
import type { FileProblem } from '../../../common/media'
import { isWithin } from '../../../common/projects'
import { invokeCancelTask } from '../../client/ipcClient'
import { inBackground } from '../../client/logging'
import { storedList } from '../../kit/storedList'
import type { VideoFault } from '../../media/videoFiles'
import type { News } from '../work'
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
  /** What was made before by exports that were broken off. It goes on with the rest. */
  earlier?: string[]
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
  /** How the last one went, until the user has seen it. */
  news: Atom<News | null>
  /** Changes the videos of the area's list, as that is by then. */
  changeEach(change: (video: Video) => Video): void
  /** Where its files go, of an area whose exports can be gone on with. */
  folder?: string
}

const stored = storedList('unfinished-exports', { entry: text })
const unfinished = stored.of('')

/**
 * What exports have made that aren't over, in all projects. The application may end before they are, and a project may
 * move: its stored paths follow.
 */
export const unfinishedExports = {
  in: (folder: string): string[] => unfinished.get().filter((path) => isWithin(folder, path)),
  add: (paths: string[]) => stored.write('', [...unfinished.get(), ...paths]),
  end(folder: string) {
    const others = unfinished.get().filter((path) => !isWithin(folder, path))
    stored.write('', others)
  },
}

export const makeVideoExport = <Video>(
  changeEach: VideoExport<Video>['changeEach'],
  folder?: string,
): VideoExport<Video> => ({
  run: createAtom<ExportRun<Video> | null>(null),
  summary: createAtom<ExportSummary | null>(null),
  news: createAtom<News | null>(null),
  changeEach,
  folder,
})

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
