/*
 * Offers two file tasks that copy pictures instead of encoding them: one joins files end to end,
 * the other puts a sound under a picture. Both inspect their inputs first, make the output folder
 * ready, write through a partial path and check the tracks of the result before the write counts
 * as done. Each works in a scratch folder that holds its lists for FFmpeg, and each is wrapped as
 * a task that knows its inputs and its output.
 */
import { dirname, join } from 'node:path'
import { Effect } from 'effect'
import type { FfmpegProgress } from '../../../common/media'
import type { ConcatInput, MuxInput } from '../../../common/videos'
import { FfmpegError } from '../../lib/errors'
import { type Ends, having, SOURCE_TOLERANCE_SECS } from '../../lib/media/readThrough'
import type { Tracks } from '../../lib/media/tracks'
import { writeWhole } from '../../lib/media/wholeFile'
import { inScratchFolder } from '../../lib/scratch'
import { readyFolder } from '../../lib/whileAnswering'
import { aiSpeechArgs } from '../../services/aiSpeech'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { finishedTracks, type Planned } from '../../services/finishedTracks'
import { recommendedConcurrency } from '../../services/HardwareAccel'
import { asFileTask } from '../../services/TaskState'
import { joinClips } from './joinClips'
import { fitsBehind } from './sameFormat'

/** Joins files that have one format, without encoding them again. */
export const concatSegments = (taskId: string, { segments, output_path }: ConcatInput) => {
  const concat = Effect.fnUntraced(function* (folder: string) {
    const runner = yield* FfmpegRunner
    const concurrency = recommendedConcurrency()
    const files = yield* Effect.forEach(segments, (path) => runner.inspect(path), { concurrency })
    // Every file is compared with the first, since copied packets can't be adapted to another
    // format. The fallback only satisfies the type: with no files, the callback never runs and the
    // result is -1.
    const misfit = files.findIndex((file) => !fitsBehind(files[0] ?? file, file))
    if (misfit >= 0) {
      const message = `${segments[misfit]} can't be joined: its format differs from the first file's`
      return yield* new FfmpegError({ message })
    }
    yield* readyFolder(dirname(output_path))
    const list = join(folder, 'list.txt')
    yield* runner.writeConcatList(segments, list)
    const tag = yield* aiSpeechArgs(segments)
    const planned = joinedTracks(files.map(({ read }) => read))
    // The tracks are checked inside the callback, so a result that is too short fails the write
    // itself. The tolerance grows with the number of files, as each can be off by a little.
    yield* writeWhole(output_path, (partial) =>
      runner
        .runSimple(['-f', 'concat', '-safe', '0', '-i', list, '-c', 'copy', ...tag, partial])
        .pipe(
          Effect.andThen(finishedTracks(partial, planned, segments.length * SOURCE_TOLERANCE_SECS)),
        ),
    )
  })
  return asFileTask(taskId, output_path, segments, inScratchFolder('concat', concat))
}

/** FFmpeg begins each file where the last track of the one before ends. */
function joinedTracks(files: Ends[]): Planned {
  // With files of 5 s and 4 s before it, a last file with 3 s of picture and 2.9 s of sound should
  // give a picture that ends at 12 s and a sound that ends at 11.9 s.
  const last = files.at(-1)
  const start = files.slice(0, -1).reduce((secs, file) => secs + file.fileSecs, 0)
  // A track that the last file lacks gets no planned end, rather than the start of that file.
  const endOf = (track: keyof Tracks) => (last?.[track] ? start + last[track] : undefined)
  return { pictureSecs: endOf('pictureSecs'), soundSecs: endOf('soundSecs') }
}

/** Puts a sound under a picture, as a video of one clip; the shorter one ends both. */
export const muxAudioVideo = (
  taskId: string,
  { video_path, audio_path, output_path, audio_bitrate }: MuxInput,
  onProgress: (progress: FfmpegProgress) => void,
) => {
  const mux = Effect.fnUntraced(function* (folder: string) {
    const runner = yield* FfmpegRunner
    const video = yield* runner.inspect(video_path).pipe(having('video'))
    const audio = yield* runner.inspect(audio_path).pipe(having('audio'))
    yield* readyFolder(dirname(output_path))
    // The picture plays in full as the only clip, its own sound is dropped, and the given sound
    // takes the place of the voice-over. So joinClips does the rest, including the cut to the
    // shorter one.
    const parts = {
      clips: [{ path: video_path, outpoint: null, secs: video.read.pictureSecs ?? 0 }],
      voice: { paths: [audio_path], secs: audio.read.soundSecs ?? 0 },
      sound: { keepAudio: false, sourceVolume: 1, voiceVolume: 1, audioBitrate: audio_bitrate },
    }
    yield* writeWhole(output_path, (partial) =>
      joinClips(taskId, parts, partial, { folder, onProgress }).pipe(
        Effect.andThen(finishedTracks(partial, { pictureSecs: null, soundSecs: null }, 0)),
      ),
    )
  })
  return asFileTask(taskId, output_path, [video_path, audio_path], inScratchFolder('mux', mux))
}
