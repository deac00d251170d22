/*
 * Answers the host calls of the title tool from one shared record, titleHost, so that what one
 * call writes the next one reads. A saved draft comes back on loading, and a finished render joins
 * the outputs that list_project_files gives. Rendering and transcribing both run as tasks, which
 * cancel_task can end by their id. The record lives as long as the module, so resetTitleHost has
 * to run before each use.
 */
import type { FileProblem, TaskResult } from '../../../../common/media'
import type { ProjectFile } from '../../../../common/projects'
import type { CaptionSegment } from '../../../../common/speech'
import { type answers, hostState } from '../../../gallery/fakeHost'
import { fakeTasks } from '../../../gallery/fakeTasks'
import { sampleFilm } from '../../../gallery/sampleData'
import { baseName } from '../../../kit/format'

/** A project whose videos get titles, and how that goes. */
export const titleHost = {
  /** Of each video. */
  secs: 12,
  drafts: {} as Record<string, string>,
  videos: [] as ProjectFile[],
  /** Why videos can't be made, by the names of their sources. */
  problems: {} as Record<string, FileProblem>,
  /** After so many videos nothing more is heard. */
  silentAfter: Number.POSITIVE_INFINITY,
  /** Whether the speech model can write down what is said. */
  knowsWords: true,
  /** What is said in each video. */
  segments: [] as CaptionSegment[],
}

/**
 * Passed as a function, so a silentAfter that is set later can still be read.
 */
const tasks = fakeTasks(() => titleHost.silentAfter)

/**
 * The order matters: own comes last and wins over the defaults. The defaults are built anew on
 * each call, so drafts written into one record don't turn up in the next.
 */
export function resetTitleHost(own: Partial<typeof titleHost> = {}) {
  const untouched = { secs: 12, drafts: {}, videos: [], problems: {} }
  const speech = { knowsWords: true, segments: [] }
  const silentAfter = Number.POSITIVE_INFINITY
  Object.assign(titleHost, untouched, speech, { silentAfter }, own)
  tasks.reset()
}

export const titledVideo = (path: string): ProjectFile => ({
  name: baseName(path),
  path,
  file_type: 'video',
  size: 4_000_000,
  modified_at: Date.now(),
})

export const titleAnswers: typeof answers = {
  'draft:load': ({ name }) => titleHost.drafts[name] ?? null,
  'draft:save'({ name, text }) {
    titleHost.drafts[name] = text
  },
  // Only files that hostState knows get titleHost.secs; for others sampleFilm is given 0.
  probe_media: ({ filePath }) =>
    sampleFilm(filePath, hostState.files.has(filePath) ? titleHost.secs : 0),
  list_project_files: () => ({ inputs: [], outputs: titleHost.videos }),
  'stt:knows_words': () => titleHost.knowsWords,
  'voice:transcribe_segments': ({ filePath }) =>
    tasks.inTask(filePath, () => ({ segments: titleHost.segments })),
  cancel_task: ({ taskId }) => tasks.cancel(taskId),
  async render_thumbnail_overlay({ taskId, input: { input_path, output_path } }) {
    const result = { task_id: taskId, output_path }
    const fail = (error: string, problem?: FileProblem): TaskResult => ({
      ...result,
      success: false,
      error,
      problem,
    })
    try {
      return await tasks.inTask(taskId, () => {
        const problem = titleHost.problems[baseName(input_path)]
        if (problem) return fail('refused', problem)
        const source = hostState.files.get(input_path)
        // The result takes over the entry of its source, so probe_media finds it as a file with a
        // length too.
        if (source) hostState.files.set(output_path, source)
        // Rendering to the same path again moves the video to the front instead of listing it
        // twice.
        const others = titleHost.videos.filter(({ path }) => path !== output_path)
        titleHost.videos = [titledVideo(output_path), ...others]
        return { ...result, success: true, error: null }
      })
    } catch {
      // Whatever is thrown within the task ends here as a failed result, so the caller gets an
      // answer and no rejection.
      return fail('CancelledError')
    }
  },
}
