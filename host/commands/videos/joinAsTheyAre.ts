import { MessageChannel } from 'node:worker_threads'
import { Effect } from 'effect'
import type { FfmpegProgress } from '../../../common/media'
import { IoError } from '../../lib/errors'
import type { Piece } from '../../lib/media/joinPackets'
import { calcPercent } from '../../lib/media/progressParser'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { WorkerThread } from '../../services/WorkerThread'
import { totalSecs } from './renderArgs'

/**
 * Joins clips without FFmpeg, in a fraction of its time. Answers how long the video is to last, or null
 * where their formats differ, as those of some encoders do; FFmpeg can join these.
 */
export const joinAsTheyAre = Effect.fnUntraced(function* (
  taskId: string,
  clips: Piece[],
  sounds: Piece[],
  output: string,
  onProgress: (progress: FfmpegProgress) => void,
) {
  const runner = yield* FfmpegRunner
  const thread = yield* WorkerThread
  const secs = totalSecs(clips.map(({ secs }) => secs))
  const { port1, port2 } = new MessageChannel()
  port1.on('message', (done: number) => {
    const percent = calcPercent(done, secs)
    onProgress({ task_id: taskId, percent, fps: 0, speed: '', time_elapsed: '' })
  })
  const job = { clips, sounds, output, progress: port2 }
  const isJoined = yield* runner.inTurn(thread.run('joinPackets', job, [port2])).pipe(
    Effect.catchDefect((cause) => Effect.fail(new IoError({ cause }))),
    Effect.ensuring(Effect.sync(() => port1.close())),
  )
  if (!isJoined) return null
  return sounds.length > 0 ? Math.min(secs, totalSecs(sounds.map(({ secs }) => secs))) : secs
})
