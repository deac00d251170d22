/*
 * Answers the host requests of the scene tools from memory, so that they can run with no real
 * host. `sceneHost` is the shared state: a caller sets it up through `resetSceneHost`, and the
 * answers read it when they are called and write back the draft, the saved clips and the model's
 * status. Detecting, splitting and fetching the model run through one `tasks` object, which also
 * takes the cancellations. Whether a file exists is decided by `hostState.files`, where a split
 * enters its new clips too.
 */
import { outputStem } from '../../../../common/fileNames'
import type { FileProblem } from '../../../../common/media'
import type { ProjectFile } from '../../../../common/projects'
import type { PublicModelState } from '../../../../common/publicModels'
import type { SceneClip, SceneCut } from '../../../../common/scenes'
import { type answers, hostState, sendHostEvent } from '../../../gallery/fakeHost'
import { failure, fakeTasks } from '../../../gallery/fakeTasks'
import { sampleFilm } from '../../../gallery/sampleData'
import { baseName } from '../../../kit/format'
import type { SceneVideo } from '../work/sceneVideo'

/** A project whose videos are cut, and how that goes. */
export const sceneHost = {
  /** Of each video. */
  secs: 12,
  draft: null as { version: 1; videos: Partial<SceneVideo>[] } | null,
  clips: [] as ProjectFile[],
  /** The places of the clips that fail, by the names of their videos; with none, the whole video fails. */
  problems: {} as Record<string, { problem: FileProblem; clips?: number[] }>,
  /** After so many videos nothing more is heard. */
  silentAfter: Number.POSITIVE_INFINITY,
  /** Whether the model for soft changes is here. */
  softCuts: 'missing' as PublicModelState['status'],
}

const SOFT_CUTS_BYTES = 31_250_929

/**
 * Copied as the module loads, before anything can change `sceneHost`. The copy is shallow, so
 * `clips` and `problems` must be replaced, not changed in place, or a reset would bring the
 * changes back.
 */
const UNTOUCHED = { ...sceneHost }

/**
 * Passed as a function so that a `silentAfter` set later still counts.
 */
const tasks = fakeTasks(() => sceneHost.silentAfter)

export function resetSceneHost(own: Partial<typeof sceneHost> = {}) {
  Object.assign(sceneHost, UNTOUCHED, own)
  tasks.reset()
}

const isThere = (path: string) => hostState.files.has(path)

/**
 * Frames are counted at 30 a second: `cutAt(3, 7)` gives frames 90 and 210.
 */
export const cutAt = (...times: number[]): SceneCut[] =>
  times.map((pts_time) => ({ frame: Math.round(pts_time * 30), pts_time, score: 1 }))

export const sceneAnswers: typeof answers = {
  'draft:load': ({ name }) => (name === 'scene' ? JSON.stringify(sceneHost.draft) : null),
  'draft:save'({ name, text }) {
    if (name === 'scene') sceneHost.draft = JSON.parse(text)
  },
  // A file that is not there is answered with a length of 0, not with an error. The size comes
  // after the spread, so it wins over that of the sample.
  probe_media: ({ filePath }) => ({
    ...sampleFilm(filePath, isThere(filePath) ? sceneHost.secs : 0),
    width: 1920,
    height: 1080,
  }),
  list_project_files: () => ({ inputs: [], outputs: sceneHost.clips }),
  cancel_task: ({ taskId }) => tasks.cancel(taskId),
  scene_detect: ({ taskId, input: { input_path, soft_changes } }) =>
    tasks.inTask(taskId, () => {
      // Read inside the task, so a model fetched beforehand counts. The cuts at 3 and 7 are the
      // same either way.
      const lacks_soft_changes = soft_changes && sceneHost.softCuts !== 'ready'
      return { input_path, cuts: cutAt(3, 7), lacks_soft_changes }
    }),
  'models:state': () => ({
    status: sceneHost.softCuts,
    bytes: sceneHost.softCuts === 'missing' ? SOFT_CUTS_BYTES : 0,
  }),
  'models:fetch'({ model, taskId }) {
    const progress = { model, received: SOFT_CUTS_BYTES * 0.4, total: SOFT_CUTS_BYTES }
    // Sent after the current code has finished, so the request is under way before its progress,
    // 40 percent, is heard.
    setTimeout(() => sendHostEvent('models:progress', progress))
    return tasks.inTask(taskId, () => {
      sceneHost.softCuts = 'ready'
    })
  },
  scene_split: ({ taskId, input: { input_path, output_dir, cuts } }) =>
    tasks.inTask(taskId, () => {
      if (!isThere(input_path)) throw failure('FfmpegError', 'FILE_GONE')
      // A problem without `clips` fails the whole video. With `clips`, counted from 0, those
      // places fail and the others are saved.
      const { problem, clips: failed } = sceneHost.problems[baseName(input_path)] ?? {}
      if (problem && !failed) throw failure('FfmpegError', problem)
      // Cuts at 3 and 7 in 12 seconds give the bounds 0, 3, 7, 12. Without the first, these are
      // the ends of three clips, and `bounds[index]` is the start that belongs to each: 0–3, 3–7,
      // 7–12.
      const bounds = [0, ...cuts.map(({ pts_time }) => pts_time), sceneHost.secs]
      const clips = bounds.slice(1).map((end_secs, index): SceneClip => {
        const success = !failed?.includes(index)
        // Numbered by place from 001, so a failed clip leaves a gap in the numbers.
        const name = `${outputStem(input_path)}-scene-${String(index + 1).padStart(3, '0')}.mp4`
        const path = `${output_dir}/${name}`
        const span = { start_secs: bounds[index] ?? 0, end_secs }
        if (!success) return { ...span, path: '', success, error: 'refused', problem }
        const file = hostState.files.get(input_path)
        if (file) hostState.files.set(path, file)
        // The newest comes first. Splitting again to the same path replaces the entry, so no path
        // is listed twice.
        sceneHost.clips = [savedClip(path), ...sceneHost.clips.filter((clip) => clip.path !== path)]
        return { ...span, path, success, error: null }
      })
      return { clips }
    }),
}

export const savedClip = (path: string): ProjectFile => ({
  name: baseName(path),
  path,
  file_type: 'video',
  size: 4_000_000,
  modified_at: Date.now(),
})
