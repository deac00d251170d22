/*
 * Connects the requests of the page about videos with the work behind them. Each row unpacks its
 * arguments, builds an Effect and hands it to one of the host's two runners: storage goes through
 * runToEnd, and normalizing, planning, rendering and joining through runForPage. Only showing the
 * log needs neither.
 */
import type { Effect } from 'effect'
import type { Host, Rows } from '../room'
import { cancelBatch, generateBatch } from './batch'
import { estimateMaxVideos } from './estimateMaxVideos'
import { concatSegments, muxAudioVideo } from './joinFiles'
import { normalizeAudio, normalizeBatch, normalizeVideo } from './normalize'
import { planBatch } from './planBatch'
import { StorageManager } from './StorageManager'
import { revealVideoGenLog, vgDebug, vgDebugBeginRun } from './videoGenLog'

export function videoRows({ desktop, runForPage, runToEnd, sender }: Host) {
  // Shared by normalizing, rendering and muxing; the two kinds of batches also report on a channel
  // of their own.
  const sendProgress = sender('ffmpeg:progress')
  // Hands the storage service to `work` and runs what it returns. By its type, that Effect may
  // need no further service.
  const storage = <A, E>(work: (storage: StorageManager['Service']) => Effect.Effect<A, E>) =>
    runToEnd(StorageManager.use(work))

  return {
    init_storage: () => storage((store) => store.initStorage),
    save_pools: ({ storageDir, pools }) => storage((store) => store.savePools(storageDir, pools)),
    // Fails where they can't be read: the next clip that is added would replace them all.
    load_pools: ({ storageDir }) => storage((store) => store.loadPools(storageDir)),
    save_workflow_state: ({ storageDir, state }) =>
      storage((store) => store.saveWorkflowState(storageDir, state)),
    load_workflow_state: ({ storageDir }) =>
      storage((store) => store.loadWorkflowState(storageDir)),
    clear_workflow_state: ({ storageDir }) =>
      storage((store) => store.clearWorkflowState(storageDir)),

    normalize_video: ({ taskId, input }) => runForPage(normalizeVideo(taskId, input, sendProgress)),
    normalize_audio: ({ taskId, input }) => runForPage(normalizeAudio(taskId, input, sendProgress)),
    normalize_batch: ({ batchId, input }) =>
      runForPage(
        normalizeBatch(
          batchId,
          input.items,
          sender('ffmpeg:normalize-batch-progress'),
          sendProgress,
        ),
      ),

    get_normalized_items: async ({ storageDir }) => {
      // Beginning a run empties the log and sets its clock to zero, so the two lines around the
      // load show how long it took. If the load fails, the second line is missing.
      vgDebugBeginRun('TẠO VIDEO')
      vgDebug(`load normalized items from ${storageDir}…`)
      const items = await storage((store) => store.getNormalizedItems(storageDir))
      vgDebug('normalized items loaded')
      return items
    },
    estimate_max_videos: ({ storageDir, tolerance, sectionDurations }) =>
      runForPage(estimateMaxVideos(storageDir, tolerance, sectionDurations)),
    generate_combo_specs: (request) => runForPage(planBatch(request)),
    generate_batch: ({ batchId, specs, projectDir, outputDir, ...given }) => {
      // Left out, these mean the voice-over alone at its own volume. A given false or 0 is kept,
      // since `??` replaces only null and undefined.
      const options = {
        keepAudio: given.keepAudio ?? false,
        voiceAudio: given.voiceAudio ?? true,
        sourceVolume: given.sourceVolume ?? 1,
        voiceVolume: given.voiceVolume ?? 1,
      }
      const request = { batchId, specs, projectDir, outputDir, options }
      // Mind the order: here the shared channel comes before the batch's own, in normalizeBatch
      // after it.
      const batch = generateBatch(request, sendProgress, sender('ffmpeg:batch-progress'))
      return runForPage(batch)
    },
    cancel_batch: ({ batchId }) => runForPage(cancelBatch(batchId)),
    concat_segments: ({ taskId, input }) => runForPage(concatSegments(taskId, input)),
    mux_audio_video: ({ taskId, input }) => runForPage(muxAudioVideo(taskId, input, sendProgress)),
    'debug:reveal_video_gen_log': () => revealVideoGenLog(desktop),
  } satisfies Rows<'videos'>
}
