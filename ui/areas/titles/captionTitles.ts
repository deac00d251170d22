import { invokeVoiceTranscribeSegments } from '../../client/ipcClient'
import { describeError, logError, reportError } from '../../client/logging'
import { captionsOf, withCaptions, withVideos } from './clips/clipBatch'
import type { TitleStore } from './titleStore'
import type { TitleVideo } from './titleVideo'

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
  if (captionProgress.get() || ids.length === 0) return
  const outcomes = { done: 0, empty: 0, failed: 0 }
  captionSummary.set(null)
  for (const [index, id] of ids.entries()) {
    captionProgress.set({ current: index + 1, total: ids.length })
    const video = batch.get().videos.find((one) => one.id === id)
    const outcome = video && isMeant(video) ? await captionVideo(store, video) : outcomeOf(video)
    if (!captionProgress.get()) return // the project is closed
    if (outcome) outcomes[outcome]++
  }
  const total = outcomes.done + outcomes.empty + outcomes.failed
  if (total > 0) captionSummary.set({ ...outcomes, total })
  captionProgress.set(null)
}

/** Null for a video that is gone, or that nobody has listened to. */
function outcomeOf(video: TitleVideo | undefined) {
  if (video && captionsOf(video).length > 0) return 'done'
  return video?.captionStage === 'empty' ? 'empty' : null
}

async function captionVideo({ batch, steps }: TitleStore, { id, path }: TitleVideo) {
  const change = (changes: Partial<TitleVideo>) =>
    batch.set((present) =>
      withVideos(
        present,
        (video) => video.id === id,
        () => changes,
      ),
    )
  change({ captionStage: 'running' })
  try {
    const { segments } = await invokeVoiceTranscribeSegments(path)
    steps.record()
    batch.set((present) => withCaptions(present, id, segments))
    return outcomeOf(batch.get().videos.find((one) => one.id === id))
  } catch (error) {
    logError(`[title-subtitles] transcribe failed (${path}): ${describeError(error)}`)
    reportError('title_auto_caption_failed', error)
    change({ captionStage: 'error' })
    return 'failed'
  }
}
