/*
 * Writes the clips, and the voice-over if there is one, to list files, builds the FFmpeg arguments
 * around these lists and runs FFmpeg in its turn. The lists have to be complete before FFmpeg
 * starts, and the folder has to last until it ends.
 */
import { join } from 'node:path'
import { Effect } from 'effect'
import type { FfmpegProgress } from '../../../common/media'
import { aiSpeechArgs } from '../../services/aiSpeech'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { type BatchRenderOptions, buildRenderArgs, type PlayedClip, totalSecs } from './renderArgs'

/** What plays in a video. */
interface Parts {
  clips: PlayedClip[]
  /** Null without voice-over. */
  voice: { paths: string[]; secs: number } | null
  sound: Omit<BatchRenderOptions, 'voiceAudio'>
}

interface Work {
  /** For the lists that FFmpeg reads. */
  folder: string
  onProgress: (progress: FfmpegProgress) => void
  trace?: (message: string) => void
}

/** Joins clips without encoding their pictures again, and answers how long the video is to last. */
export const joinClips = Effect.fnUntraced(function* (
  taskId: string,
  { clips, voice, sound }: Parts,
  output: string,
  { folder, onProgress, trace = () => {} }: Work,
) {
  const runner = yield* FfmpegRunner
  const pictureSecs = totalSecs(clips.map(({ secs }) => secs))
  const totalUs = Math.round(pictureSecs * 1e6)
  trace(`durations probed (totalUs=${totalUs})`)

  const videoList = join(folder, 'video_list.txt')
  const audioList = join(folder, 'audio_list.txt')
  const files = clips.map(({ path }) => path)
  const outpoints = clips.map(({ outpoint }) => outpoint)
  yield* runner.writeConcatList(files, videoList, outpoints)
  // The path of this list is passed on below even when it isn't written; the flag voiceAudio tells
  // whether it counts.
  if (voice) yield* runner.writeConcatList(voice.paths, audioList)
  trace('concat lists written')

  // The shorter of picture and voice ends the video: clips of 12 s and 8 s with a voice of 15 s
  // give 15 s.
  const secs = Math.min(pictureSecs, voice?.secs ?? pictureSecs)
  const args = buildRenderArgs(videoList, audioList, secs, { ...sound, voiceAudio: voice !== null })
  // Only files that are heard matter for the tag, so the clips are left out when their own sound
  // is dropped.
  const tag = yield* aiSpeechArgs([...(sound.keepAudio ? files : []), ...(voice?.paths ?? [])])
  trace('ffmpeg START (concat+mux)')
  yield* runner.inTurn(runner.run(taskId, [...args, ...tag, output], totalUs, onProgress))
  trace('ffmpeg DONE')
  return secs
})
