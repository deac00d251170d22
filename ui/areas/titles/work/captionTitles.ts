/*
 * Transcribes the chosen videos one at a time and stores the segments as their captions.
 * `captionProgress` is the lock against a second run and also the signal to stop, so it is read
 * again after each wait. The batch can change while a video is transcribed, so `captionVideo`
 * looks the video up by id before and after. Its outcomes are counted here and end up in the
 * summary and the news.
 */
import { toast } from 'sonner'
import { fileProblemIn } from '../../../../common/errors'
import type { Transcript } from '../../../../common/speech'
import { invokeVoiceTranscribeSegments } from '../../../client/ipcClient'
import { describeError, inBackground, logError, reportError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { askAgainForWords } from '../../../media/knowsWords'
import { modelProblem } from '../../../media/modelProblems'
import { endSummary } from '../../../project/exportWorkflow/videoExport'
import { hasCaptions, withCaptions, withVideos } from '../clips/clipBatch'
import { changedSince } from './titleBatch'
import type { TitleStore } from './titleStore'
import type { CaptionStage, TitleVideo } from './titleVideo'

/**
 * Writes down what is said in these videos, one after the other, in place of their captions. What the
 * user has meanwhile made a video that isn't meant any more stays as it is.
 */
export async function captionTitles(
  store: TitleStore,
  isMeant: (video: TitleVideo) => boolean,
): Promise<void> {
  const { batch, captionProgress, captionSummary } = store
  const ids = batch.get().videos.flatMap((video) => (isMeant(video) ? video.id : []))
  // While a run is on, a second call returns here and leaves the last summary alone.
  if (captionProgress.get() || ids.length === 0) return
  const outcomes = { done: 0, empty: 0, unclear: 0, failed: 0 }
  captionSummary.set(null)
  for (const [index, id] of ids.entries()) {
    captionProgress.set({ current: index + 1, total: ids.length })
    const outcome = await captionVideo(store, id, isMeant)
    // Returning here also skips the summary and the news.
    if (!captionProgress.get()) return // the project is closed
    if (outcome) outcomes[outcome]++
  }
  // A null outcome isn't counted, so `total` can be less than `ids.length`.
  const { done, empty, unclear, failed } = outcomes
  const total = done + empty + unclear + failed
  if (total > 0) {
    captionSummary.set({ ...outcomes, total })
    const text = i18n.t('titleWorkflow.subtitles.summary', { ...outcomes, total })
    store.news.set({ text, hasFailed: failed > 0 })
  }
  captionProgress.set(null)
}

/** Null for a video that is gone, or that nobody has listened to. */
function outcomeOf(video: TitleVideo | undefined) {
  if (video && hasCaptions(video)) return 'done'
  return video?.captionStage === 'empty' ? 'empty' : null
}

/** Without a sound track, a video is as silent as any. */
const listenTo = (filePath: string): Promise<Transcript> =>
  invokeVoiceTranscribeSegments({ filePath }).catch((error) => {
    // Other errors go on to the catch in `captionVideo` and count as failed.
    if (fileProblemIn(error) !== 'NO_SOUND') throw error
    return { segments: [] }
  })

async function captionVideo(
  store: TitleStore,
  id: string,
  isMeant: (video: TitleVideo) => boolean,
) {
  const { batch, steps } = store
  const latest = () => batch.get().videos.find((video) => video.id === id)
  const video = latest()
  // Earlier videos in the queue took time, so this one may have changed before its turn.
  if (!video || !isMeant(video)) return outcomeOf(video)
  const setStage = (captionStage: CaptionStage) =>
    batch.set((present) =>
      withVideos(
        present,
        (video) => video.id === id,
        () => ({ captionStage }),
      ),
    )
  setStage('running')
  try {
    const { segments, isUnclear } = await listenTo(video.path)
    const listened = latest()
    // The transcript is dropped, and the stage must not stay at 'running'.
    if (!listened || !isMeant(listened)) {
      setStage('idle')
      return outcomeOf(listened)
    }
    if (isUnclear) {
      setStage('unclear')
      return 'unclear'
    }
    const next = withCaptions(batch.get(), id, segments)
    // A new stage alone is no change here: only path, content and texts are compared. Both calls
    // run while the store still holds the batch without the new captions.
    if (changedSince(batch.get(), next).length > 0) {
      steps.recordAlone()
      endSummary(store)
    }
    batch.set(next)
    return outcomeOf(latest())
  } catch (error) {
    logError(`[title-subtitles] transcribe failed (${video.path}): ${describeError(error)}`)
    reportError('title_auto_caption_failed', error)
    const { title, help } = modelProblem(error) ?? {}
    if (title) toast.error(title, { id: title, description: help, duration: 20_000 }) // once for all videos
    inBackground(askAgainForWords())
    setStage('error')
    // Returned, not thrown, so that the loop goes on to the next video.
    return 'failed'
  }
}
