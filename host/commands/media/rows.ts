import { readFile } from 'node:fs/promises'
import { atFile } from '../../lib/whileAnswering'
import { TaskState } from '../../services/TaskState'
import type { Host, Rows } from '../room'
import * as ffmpeg from './ffmpeg'
import { normalizeBatch } from './normalize'

export function mediaRows({ window, run, sender }: Host) {
  const sendProgress = sender('ffmpeg:progress')
  return {
    check_ffmpeg: startedEarly(() => run(ffmpeg.checkFfmpeg)),
    probe_media: ({ filePath }) => run(ffmpeg.probeMedia(filePath)),
    get_media_duration: ({ filePath }) => run(ffmpeg.getMediaDuration(filePath)),
    detect_hardware: () => run(ffmpeg.detectHardware),
    'media:read': ({ path }) => run(atFile(path, async () => new Uint8Array(await readFile(path)))),
    normalize_video: ({ taskId, input }) => run(ffmpeg.normalizeVideo(taskId, input, sendProgress)),
    normalize_audio: ({ taskId, input }) => run(ffmpeg.normalizeAudio(taskId, input, sendProgress)),
    normalize_batch: ({ batchId, input }) =>
      run(normalizeBatch(batchId, input.items, sender('ffmpeg:normalize-batch-progress')), {
        signal: window.pageGone,
      }),
    trim_audio: ({ taskId, input }) => run(ffmpeg.trimAudio(taskId, input, sendProgress)),
    concat_segments: ({ taskId, input }) => run(ffmpeg.concatSegments(taskId, input)),
    mux_audio_video: ({ taskId, input }) => run(ffmpeg.muxAudioVideo(taskId, input, sendProgress)),
    cancel_task: ({ taskId }) => run(TaskState.useSync((tasks) => tasks.cancelTask(taskId))),
  } satisfies Rows<'media'>
}

/** The page's first screen waits for this answer, so the work begins while the window still opens. */
function startedEarly<Answer>(work: () => Promise<Answer>) {
  let first: Promise<Answer> | null = work()
  first.catch(() => {}) // whoever asks will hear of it
  return () => {
    const answer = first ?? work()
    first = null
    return answer
  }
}
