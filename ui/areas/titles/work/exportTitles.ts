import { toast } from 'sonner'
import { fileProblemIn } from '../../../../common/errors'
import type { TaskResult } from '../../../../common/media'
import { TITLE_CARD_DIR } from '../../../../common/projects'
import { invokeRenderThumbnailOverlay, joinHostPath } from '../../../client/ipcClient'
import { describeError, inBackground, logError, reportError } from '../../../client/logging'
import { i18n } from '../../../i18n/i18n'
import { baseName, extensionOf } from '../../../kit/format'
import { trackFlowEnd, trackFlowStart } from '../../../online/trackFlow'
import { autoBackupFiles } from '../../drive/autoBackup'
import { buildSubtitleOverlays } from '../clips/subtitleOverlays'
import { encodeTemplateConfig } from './encodeTemplateConfig'
import { computeTimeLimit, isStartTooLate, timeLimitValues } from './timeLimit'
import { changedSince, exportedConfig, sharedConfigOf, type TitleBatch } from './titleBatch'
import { endSummary, type TitleStore } from './titleStore'
import type { TitleFormat, TitleVideo } from './titleVideo'

/**
 * Makes these videos with their titles as all of it is now, one after the other. It leaves out those whose
 * files can't be used, and stops at the first that can't be made.
 */
export async function exportTitles(store: TitleStore, chosen: TitleVideo[]): Promise<void> {
  const { run, summary } = store
  if (run.get() || chosen.length === 0) return
  const batch = store.batch.get()
  summary.set(null)
  run.set({ videos: chosen, done: 0, taskId: crypto.randomUUID(), isCancelled: false })

  // Their files may be gone by now, or others.
  await Promise.all(chosen.map(({ path }) => store.measure(path)))
  const found = store.batch.get().videos
  const timeLimit = computeTimeLimit(found.filter(({ fault }) => !fault))
  if (timeLimit && isStartTooLate(sharedConfigOf(batch), timeLimit)) {
    toast.error(i18n.t('autoThumbnail.startTooLate', timeLimitValues(timeLimit)))
    return run.set(null)
  }
  const leftOut = found.filter(({ id, fault }) => fault && chosen.some((video) => video.id === id))
  const videos = chosen.filter(({ id }) => !leftOut.some((video) => video.id === id))
  const total = chosen.length
  trackFlowStart('title', { videos: total, template: batch.templateId })

  const saved: string[] = []
  let failed: { failedName: string; problem: TaskResult['problem'] } | null = null
  const isCancelled = () => run.get()?.isCancelled === true
  for (const video of videos) {
    if (isCancelled()) break
    const taskId = crypto.randomUUID()
    run.set({ videos, done: saved.length, taskId, isCancelled: false })
    const result = await render(store, batch, video, taskId)
    if (result.success) saved.push(result.output_path)
    else if (!isCancelled()) {
      failed = { failedName: video.fileName, problem: result.problem }
      reportFailure(batch, video, result)
      inBackground(store.measure(video.path)) // it may be gone
    }
    if (!result.success) break
  }

  const done = saved.length
  if (isCancelled()) trackFlowEnd('title', 'abandoned', { via: 'cancel', done })
  else if (done < total) trackFlowEnd('title', 'failed', { done })
  else trackFlowEnd('title', 'completed', { videos: total })
  const missing = leftOut.length > 0 ? { leftOut } : null
  if (failed || missing || done > 0) {
    summary.set({ done, total, failedName: null, ...failed, ...missing })
  }
  const latest = store.batch.get()
  const isSameDesign = sharedConfigOf(latest) === sharedConfigOf(batch)
  if (!isSameDesign || changedSince(batch, latest).length > 0) endSummary(store)
  run.set(null)
  inBackground(autoBackupFiles(saved))
}

async function render(store: TitleStore, batch: TitleBatch, video: TitleVideo, taskId: string) {
  const { templateId, format } = batch
  const name = store.names.nameFor(video.path, {
    ending: '-title-card',
    extension: `.${outputExtension(format, video.path)}`,
    taken: titledSources(store.batch.get()),
  })
  store.names.keep(video.path, name)
  const output_path = joinHostPath(store.projectDir, TITLE_CARD_DIR, name)
  async function renderVideo() {
    const config = exportedConfig(sharedConfigOf(batch), video)
    const subtitles = await buildSubtitleOverlays(video.texts, config)
    if (store.run.get()?.isCancelled) throw new Error('cancelled before the host knew of it')
    return invokeRenderThumbnailOverlay(taskId, {
      input_path: video.path,
      output_path,
      template_id: templateId,
      config_b64: encodeTemplateConfig(config),
      ...(subtitles.length > 0 && { subtitles }),
    })
  }
  return renderVideo().catch((error): TaskResult => {
    const problem = fileProblemIn(error)
    return { task_id: taskId, output_path, success: false, error: describeError(error), problem }
  })
}

const KEPT_EXTENSIONS = ['mp4', 'mov', 'mkv', 'm4v']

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

function reportFailure({ templateId }: TitleBatch, { path }: TitleVideo, { error }: TaskResult) {
  logError(`[auto-thumbnail] render failed (${path}): ${error}`)
  reportError('auto_thumb_render_failed', new Error(error ?? ''), { template: templateId })
}
