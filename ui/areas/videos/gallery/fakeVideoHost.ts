/*
 * Stands in for the host in the gallery: it answers the calls of the video work from memory and
 * makes "videos" by copying file entries. A scene sets `videoWork` and the files in `hostState`
 * beforehand, and the answers read both at the time of each call. Preparing clips and making
 * videos both go through `makeEach`, which sets the pace, reports progress as host events and
 * stops when the id of the task is in `cancelled`.
 */
import { VIDEOS_DIR } from '../../../../common/projects'
import type { MediaPools } from '../../../../common/videos'
import { type answers, hostState, sendHostEvent } from '../../../gallery/fakeHost'
import { sampleFilm } from '../../../gallery/sampleData'
import { baseName } from '../../../kit/format'
import type { BatchStart } from '../work/batchOutputs'
import { selectEstimatable } from '../work/pools'

/** A project with clips, and how its videos are made. */
export const videoWork = {
  pools: null as MediaPools | null,
  /** The batches that it has had. */
  batches: [] as BatchStart[],
  /** For one clip or video. */
  stepMs: 0,
  /** After this many clips or videos nothing more is heard of them, until the number changes. */
  silentAfter: Number.POSITIVE_INFINITY,
}

/**
 * Ids are never taken out, so a task that reuses a cancelled id ends before its first file.
 */
const cancelled = new Set<string>()

/** One file after the other, as far as the user lets it. */
async function makeEach<File, Result>(
  taskId: string,
  files: File[],
  make: (file: File) => Result,
  report: (result: Result, completed: number) => void,
): Promise<Result[]> {
  const results: Result[] = []
  for (const file of files) {
    // Waits at least one timer per file, even at 0 ms, which lets a cancel arrive in between. At
    // `silentAfter` it keeps waiting and doesn't look at `cancelled`, so a cancel is noticed only
    // once that number changes.
    do await new Promise((resolve) => setTimeout(resolve, videoWork.stepMs))
    while (results.length === videoWork.silentAfter)
    // What was finished before the cancel is still returned, so there can be fewer results than
    // files.
    if (cancelled.has(taskId)) break
    const result = make(file)
    results.push(result)
    report(result, results.length)
  }
  return results
}

const success = (task_id: string, output_path: string) => ({
  task_id,
  output_path,
  success: true,
  error: null,
})

/** Each video looks like one of its clips. */
export function copyFile(from: string, to: string) {
  // A source that isn't known still gives an entry, with no picture and a size of 1.
  hostState.files.set(to, hostState.files.get(from) ?? { url: '', size: 1 })
}

/** The length of a file may be in its name, as in "Váy hoa 12s.mp4". At 0 it can't be read. */
const secondsOf = (path: string) => Number(/ ([\d.]+)s\.\w+$/.exec(path)?.[1] ?? 10)

export const videoAnswers: typeof answers = {
  load_pools: () => videoWork.pools,
  save_pools({ pools }) {
    videoWork.pools = pools
  },
  'draft:load': ({ name }) =>
    name === 'batch-outputs' ? JSON.stringify({ version: 2, batches: videoWork.batches }) : null,
  list_project_files({ projectDir }) {
    // The slash at the end keeps out folders whose names merely begin the same.
    const folder = `${projectDir}/${VIDEOS_DIR}/`
    const videos = [...hostState.files].filter(([path]) => path.startsWith(folder))
    const outputs = videos.map(([path, { size }]) => ({
      name: baseName(path),
      path,
      file_type: 'video' as const,
      size,
      modified_at: 0,
    }))
    return { inputs: [], outputs }
  },
  save_workflow_state: () => undefined,
  clear_workflow_state: () => undefined,
  cleanup_normalized_files: () => undefined,

  // A name without a length counts as 10 seconds.
  probe_media: ({ filePath }) => sampleFilm(filePath, secondsOf(filePath)),
  // The task id has a prefix, whereas `generate_batch` uses the bare batch id. Cancelling one by
  // its id therefore leaves the other running.
  normalize_batch: ({ batchId, input: { items } }) =>
    makeEach(
      `normalize-batch-${batchId}`,
      items,
      ({ id, input_path, output_path }) => {
        copyFile(input_path, output_path)
        return { ...success(id, output_path), duration_secs: null }
      },
      (result, completed) =>
        sendHostEvent('ffmpeg:normalize-batch-progress', {
          result,
          completed,
          total: items.length,
          skipped: 0,
        }),
    ),
  // `add` returns the set, so the answer is true even for a task that doesn't exist.
  cancel_task: ({ taskId }) => Boolean(cancelled.add(taskId)),

  // Counts each combination of one clip per section, up to 1000: 100 clips in each section would
  // give 1,000,000 and are reported as 1000. A section without usable clips makes it 0.
  estimate_max_videos() {
    const { vOpen, vBody, vEnd } = selectEstimatable(videoWork.pools as MediaPools)
    const clip_counts = { open: vOpen.length, body: vBody.length, end: vEnd.length }
    const max_video = Math.min(1000, vOpen.length * vBody.length * vEnd.length)
    return {
      max_audio: 0,
      max_video,
      new_video: max_video,
      stop_reason: { kind: 'exhausted', clip_counts },
    }
  },
  generate_combo_specs({ clips, count, outputStartIndex = 1 }) {
    // Makes as many specs as asked for, even beyond the possible combinations. A start index of 11
    // and a count of 2 give video_11 and video_12.
    const specs = Array.from({ length: count }, (_, index) => {
      const id = `video_${outputStartIndex + index}`
      // Each section starts over when its clips run out: with 9 body, 4 opening and 3 end clips,
      // index 9 takes body 0, opening 1 and end 0. The body comes first because `generate_batch`
      // copies the first segment, so neighbouring videos look different. An empty section gives
      // ''.
      const video_segments = [clips.vBody, clips.vOpen, clips.vEnd].map(
        (section) => section[index % section.length]?.normalizedPath ?? '',
      )
      return { id, audio_segments: [], video_segments, output_name: `${id}.mp4`, signature: id }
    })
    const voice_combo_count = clips.aOpen.length
    return {
      specs,
      pair_count: count,
      voice_combo_count,
      video_combo_count: count,
      repeated_count: 0,
      stop_reason: null,
      played_secs: {},
    }
  },
  generate_batch: ({ batchId, specs, outputDir }) =>
    makeEach(
      batchId,
      specs,
      ({ id, output_name, video_segments: [clip = ''] }) => {
        const path = `${outputDir}/${output_name}`
        copyFile(clip, path)
        return success(id, path)
      },
      ({ task_id }, completed) =>
        sendHostEvent('ffmpeg:batch-progress', {
          batch_id: batchId,
          completed,
          total: specs.length,
          current_task_id: task_id,
        }),
    ),
  // Takes effect before the next video; the ones already made stay.
  cancel_batch({ batchId }) {
    cancelled.add(batchId)
  },
}
