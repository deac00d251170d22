/*
 * Renders the chosen videos with the design as it stood when the export began, even if the user
 * goes on editing. Before any rendering, the files are measured again, the start time is checked
 * against the shortest video, and the user is asked about files to be replaced; an exit at one of
 * these steps has to clear `store.run`. `makeFiles` then calls `render` for each video that is
 * left, and `endExport` gets the results along with the videos left out. Last, the present batch
 * is compared with the one from the start, to see whether the summary still fits.
 */
import { toast } from 'sonner'
import { TITLE_CARD_DIR } from '../../../../common/projects'
import { invokeRenderThumbnailOverlay, joinHostPath } from '../../../client/ipcClient'
import { describeError, inBackground, logError, reportError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { baseName, extensionOf } from '../../../kit/format'
import { trackFlowEnd, trackFlowStart } from '../../../online/trackFlow'
import { beginExport, endExport, makeFiles } from '../../../project/exportWorkflow/exportVideos'
import { type ExportFailure, endSummary } from '../../../project/exportWorkflow/videoExport'
import { askBeforeReplacing, type FilesToReplace } from '../../tiktok/replaceWaiting'
import { buildSubtitleOverlays } from '../clips/subtitleOverlays'
import { encodeTemplateConfig } from './encodeTemplateConfig'
import { computeTimeLimit, isStartTooLate, timeLimitValues } from './timeLimit'
import { changedSince, exportedTitle, sharedConfigOf, type TitleBatch } from './titleBatch'
import { titleRecipes } from './titleRecipes'
import type { TitleStore } from './titleStore'
import type { TitleFormat, TitleVideo } from './titleVideo'

/**
 * Makes these videos with their titles as all of it is now. It leaves out those whose files can't be used,
 * and stops at the first that can't be made.
 */
export async function exportTitles(store: TitleStore, chosen: TitleVideo[]): Promise<void> {
  // Read before the export begins, so that it can be put back if the user decides against
  // replacing files.
  const latest = store.summary.get()
  if (!beginExport(store, chosen)) return
  const batch = store.batch.get()

  // Their files may be gone by now, or others.
  await Promise.all(chosen.map(({ path }) => store.measure(path)))
  // Read anew, as `batch` still has the durations and faults from before the measuring.
  const found = store.batch.get().videos
  // The limit comes from all usable videos of the batch, not just the chosen ones. If the shortest
  // has 7.3 s, a title may start at 6.5 s at the latest, and one at 6.6 s ends the export here.
  const timeLimit = computeTimeLimit(found.filter(({ fault }) => !fault))
  if (timeLimit && isStartTooLate(sharedConfigOf(batch), timeLimit)) {
    toast.error(i18n.t('autoThumbnail.startTooLate', timeLimitValues(timeLimit)))
    return store.run.set(null)
  }
  const leftOut = found.filter(({ id, fault }) => fault && chosen.some((video) => video.id === id))
  // Texts and content stay as they were chosen; only the duration is taken from the new
  // measurement.
  const videos = chosen
    .filter(({ id }) => !leftOut.some((video) => video.id === id))
    .map((video) => ({ ...video, durationSec: secsOf(found, video) }))
  await store.names.lookAgain()
  // All target paths are worked out first, so that one question covers them.
  const replaced = videos.map(({ path }) => outputPath(store, batch, path))
  const earlier = await askBeforeReplacing(store.projectDir, replaced)
  if (!earlier) {
    store.run.set(null)
    return store.summary.set(latest)
  }
  // Videos left out count too: with five chosen, one left out and four made, the flow is tracked
  // as failed with `done` at 4.
  const total = chosen.length
  trackFlowStart('title', { videos: total, template: batch.templateId })

  const { made, failures } = await makeFiles(store, videos, {
    make: (video, taskId) => render(store, batch, video, { taskId, earlier }),
    recipeOf: titleRecipes(batch, store.pictures),
    stopsAtFailure: true,
    reportFailure(video, error) {
      reportFailure(batch, video, error)
      inBackground(store.measure(video.path)) // it may be gone
    },
  })
  // Has to wait for `makeFiles`, since each `render` still uses `earlier`.
  earlier.end()

  const done = made.length
  // Checked first, because a cancelled run can also have made fewer than `total`.
  if (store.run.get()?.isCancelled) trackFlowEnd('title', 'abandoned', { via: 'cancel', done })
  else if (done < total) trackFlowEnd('title', 'failed', { done })
  else trackFlowEnd('title', 'completed', { videos: total })
  endExport(store, total, { made, failures: [...failures, ...leftOut.map(asFailure)] })
  const now = store.batch.get()
  // Compared by reference. The design needs its own check, because `changedSince` returns an empty
  // list when the designs differ.
  const isSameDesign = sharedConfigOf(now) === sharedConfigOf(batch)
  if (!isSameDesign || changedSince(batch, now).length > 0) endSummary(store)
}

/** As its file is now: the times of its title depend on it. */
const secsOf = (found: TitleVideo[], { id, durationSec }: TitleVideo) =>
  found.find((video) => video.id === id)?.durationSec ?? durationSec

const asFailure = ({ path, fileName, fault }: TitleVideo): ExportFailure => ({
  path,
  name: fileName,
  fault,
})

/** Where a video with its title goes: to the place of the last one, unless that is to stay. */
const outputPath = (store: TitleStore, { format }: TitleBatch, path: string, isNew = false) =>
  joinHostPath(
    store.projectDir,
    TITLE_CARD_DIR,
    store.names.nameFor(path, {
      ending: '-title-card',
      extension: `.${outputExtension(format, path)}`,
      taken: titledSources(store.batch.get()),
      isNew,
    }),
  )

interface RenderJob {
  taskId: string
  earlier: FilesToReplace
}

/**
 * Makes one video and hands the host's result back to `makeFiles`. The file that was there before
 * is released only on success.
 */
async function render(
  store: TitleStore,
  batch: TitleBatch,
  video: TitleVideo,
  { taskId, earlier }: RenderJob,
) {
  const usual = outputPath(store, batch, video.path)
  // Where the earlier file is to stay, the name is asked for again as a new one.
  const path = earlier.isKept(usual) ? outputPath(store, batch, video.path, true) : usual
  store.names.keep(video.path, baseName(path))
  const { templateId, config } = await exportedTitle(batch, video)
  // Built from the finished title's config, so the title has to come first.
  const subtitles = await buildSubtitleOverlays(video.texts, config)
  // The run may have been cancelled during the waits above; throwing here keeps the host from
  // being called at all.
  if (store.run.get()?.isCancelled) throw new Error('cancelled before the host knew of it')
  const result = await invokeRenderThumbnailOverlay(taskId, {
    input_path: video.path,
    output_path: path,
    template_id: templateId,
    config_b64: encodeTemplateConfig(config),
    ...(subtitles.length > 0 && { subtitles }),
  })
  if (result.success) earlier.release([path])
  return result
}

const KEPT_EXTENSIONS = ['mp4', 'mov', 'mkv', 'm4v']

/**
 * A format other than 'auto' wins. With 'auto', a mov stays a mov, while a webm becomes an mp4.
 */
function outputExtension(format: TitleFormat, path: string) {
  const own = extensionOf(path)
  if (format !== 'auto') return format
  return KEPT_EXTENSIONS.includes(own) ? own : 'mp4'
}

/** Videos with titles that get another one: they must not be replaced by those of other sources. */
const titledSources = ({ videos }: TitleBatch) =>
  videos
    .map(({ path }) => path)
    .filter((path) => /[\\/]title-card[\\/][^\\/]+$/i.test(path))
    .map(baseName)

function reportFailure({ templateId }: TitleBatch, { path }: TitleVideo, error: unknown) {
  logError(`[auto-thumbnail] render failed (${path}): ${describeError(error)}`)
  reportError('auto_thumb_render_failed', error, { template: templateId })
}
