import { Effect } from 'effect'
import { AI_SPEECH } from '../../common/aiSpeech'
import { FfmpegRunner } from './FfmpegRunner'

/**
 * Has FFmpeg say that AI speech is heard in a file, where one of those that are heard in it says so. By itself it
 * keeps the tags of its first input only, and none of a list. What `first` says in the same tag stays.
 */
export const aiSpeechArgs = Effect.fnUntraced(function* (heard: string[], first?: string) {
  const runner = yield* FfmpegRunner
  const files = yield* Effect.forEach(new Set(heard), runner.probe, { concurrency: 'unbounded' })
  if (!files.some(({ has_ai_speech }) => has_ai_speech)) return []
  const { copyright = '' } = first ? ((yield* runner.look(first)).format?.tags ?? {}) : {}
  const isSaid = copyright.includes(AI_SPEECH)
  const said = isSaid ? copyright : [copyright, AI_SPEECH].filter(Boolean).join('. ')
  return ['-metadata', `copyright=${said}`]
})
