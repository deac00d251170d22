/*
 * Connects the page's media requests with the effects that answer them, and runs those through the
 * host. Progress and news of copies travel over senders, apart from the answers. One keeper of
 * copies serves all requests, so a copy is returned by the id under which it was lent.
 */
import { readFile } from 'node:fs/promises'
import { atFile } from '../../lib/whileAnswering'
import { TaskState } from '../../services/TaskState'
import type { Host, Rows } from '../room'
import * as ffmpeg from './ffmpeg'
import { drawThumbnail } from './thumbnail'
import { viewingCopies } from './viewingCopies'

export function mediaRows({ runForPage, runToEnd, sender, folders }: Host) {
  const copies = viewingCopies(folders.appDataDir, sender('media:copy'))
  return {
    check_ffmpeg: startedEarly(() => runToEnd(ffmpeg.checkFfmpeg)),
    probe_media: ({ filePath }) => runForPage(ffmpeg.probeMedia(filePath)),
    get_media_duration: ({ filePath }) => runForPage(ffmpeg.getMediaDuration(filePath)),
    detect_hardware: () => runForPage(ffmpeg.detectHardware),
    'media:read': ({ path }) =>
      runForPage(atFile(path, async () => new Uint8Array(await readFile(path)))),
    'media:thumbnail': ({ path, moment }) => runForPage(drawThumbnail(path, moment)),
    'media:lend_copy': ({ id, path }) => runForPage(copies.lend(id, path)),
    'media:return_copy': ({ id }) => copies.takeBack(id),
    trim_audio: ({ taskId, input }) =>
      runForPage(ffmpeg.trimAudio(taskId, input, sender('ffmpeg:progress'))),
    cancel_task: ({ taskId }) => runForPage(TaskState.useSync((tasks) => tasks.cancelTask(taskId))),
  } satisfies Rows<'media'>
}

/** The page's first screen waits for this answer, so the work begins while the window still opens. */
function startedEarly<Answer>(work: () => Promise<Answer>) {
  let first: Promise<Answer> | null = work()
  first.catch(() => {}) // whoever asks will hear of it
  return () => {
    // The first caller gets the early promise, even if it has failed by then. Clearing it makes
    // the second and later callers start the work anew, so that a changed state is noticed.
    const answer = first ?? work()
    first = null
    return answer
  }
}
