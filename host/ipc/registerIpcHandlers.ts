import { readdir, readFile, stat } from 'node:fs/promises'
import { arch, hostname, release } from 'node:os'
import { dirname } from 'node:path'
import { Effect } from 'effect'
import type { HostEvents } from '../../common/events'
import { version } from '../../package.json'
import { openDialog } from '../commands/desktop/dialogs'
import { openUrl, openUrlInChrome } from '../commands/desktop/webAddress'
import { checkAssets, downloadAssets, downloadSttModel } from '../commands/downloads/assets'
import { sttLanguage } from '../commands/downloads/sttLanguage'
import * as ffmpeg from '../commands/media/ffmpeg'
import { normalizeBatch } from '../commands/media/normalize'
import * as project from '../commands/projects/project'
import { cancelBatch, generateBatch } from '../commands/videos/batch'
import * as storage from '../commands/videos/estimateMaxVideos'
import { planVideos } from '../commands/videos/planVideos'
import { revealVideoGenLog, vgDebug, vgDebugBeginRun } from '../commands/videos/videoGenLog'
import { exists, makeFolder } from '../lib/files'
import {
  captureError,
  captureRendererError,
  setPostHogConfig,
  setTelemetryDeviceProps,
  setTelemetrySpoolDir,
  telemetryInfo,
} from '../lib/telemetry/telemetry'
import {
  readCachedTelemetryConfig,
  setRemoteTelemetryConfig,
} from '../lib/telemetry/telemetryConfigCache'
import { whileAnswering } from '../lib/whileAnswering'
import type { DesktopRuntime, Folders } from '../runtime'
import { TaskState } from '../services/TaskState'
import type { Shell } from '../shell/Shell'
import { userFolder } from '../shell/userFolders'
import { answerRequests, NOT_BUILT, type Registry } from './answerRequests'
import { afterLastResize, throttledAssetProgress, throttledTaskProgress } from './throttles'

interface Host {
  shell: Shell
  runtime: DesktopRuntime
  folders: Folders
  isPackaged: boolean
  quit: () => void
}

const SESSION_TOKEN = 'session-token'

/** Prepares telemetry and the event senders, and answers the page's requests from then on. */
export async function registerIpcHandlers(host: Host) {
  const { shell, runtime, folders, isPackaged } = host
  const { window, desktop } = shell
  const { appDataDir } = folders

  setTelemetryDeviceProps({
    app_version: version,
    os_platform: process.platform,
    os_release: release(),
    cpu_arch: arch(),
    shell_version: process.versions.node,
    is_packaged: isPackaged,
  })
  const analytics = await readCachedTelemetryConfig(appDataDir)
  if (analytics) setPostHogConfig(analytics.key, analytics.host)
  await setTelemetrySpoolDir(appDataDir)

  window.onResized(afterLastResize(() => window.send('win:resized', undefined)))

  const sendProgress =
    <Event extends keyof HostEvents>(event: Event) =>
    (payload: HostEvents[Event]) =>
      window.send(event, payload)
  const sendTaskProgress = throttledTaskProgress(sendProgress('ffmpeg:progress'))
  const sendAssetProgress = throttledAssetProgress(sendProgress('assets:download_progress'))
  const sendSttProgress = throttledAssetProgress(sendProgress('stt:download_progress'))

  const run = runtime.runPromise
  const onDisk = <A>(path: string, work: () => Promise<A>) =>
    run(whileAnswering(dirname(path), Effect.promise(work)))

  const registry: Registry = {
    // Window and application
    ping: () => 'pong',
    'win:minimize': () => window.hide(),
    'win:maximize': () => window.toggleMaximize(),
    'win:close': () => window.hide(),
    'win:isMaximized': () => window.isMaximized(),
    'app:quit': () => void host.quit(),
    'app:isBusy': () => run(TaskState.useSync((tasks) => tasks.hasActiveTasks())),
    'notify:show': ({ title, body }) => desktop.notify(title, body, () => window.show()),
    'app:isPackaged': () => isPackaged,
    'app:getDocumentsPath': () => userFolder('Documents'),
    'app:getVersion': () => version,
    'app:getDeviceName': () => hostname(),
    'app:getTelemetryInfo': () => telemetryInfo(version),
    'updater:check': NOT_BUILT,
    'updater:downloadAndInstall': NOT_BUILT,

    // Dialogs, shell and files
    'dialog:open': (options) => openDialog(desktop, appDataDir, options),
    'dialog:save': (options) => desktop.saveDialog(options),
    'shell:reveal': (path) => desktop.reveal(path),
    'shell:openFolder': async (path) => {
      await makeFolder(path).catch(() => {})
      await desktop.openFolder(path).catch(() => desktop.reveal(path))
    },
    'debug:reveal_video_gen_log': () => revealVideoGenLog(desktop),
    'shell:openUrl': (url) => openUrl(desktop, url),
    'shell:openUrlInChrome': (url) => openUrlInChrome(desktop, url),
    'fs:stat': (path) =>
      onDisk(path, async () => {
        const found = await stat(path)
        return { size: found.size, mtime: found.mtimeMs, isDirectory: found.isDirectory() }
      }),
    'fs:exists': (path) => onDisk(path, () => exists(path)),
    'fs:readdir': (path) => onDisk(path, () => readdir(path).catch(() => [])),
    'fs:trash': async (path) => {
      if (await exists(path)) await desktop.trash(path)
    },
    'media:read': ({ path }) => onDisk(path, async () => new Uint8Array(await readFile(path))),
    'draft:load': ({ projectDir, name }) => run(storage.loadDraft(projectDir, name)),
    'draft:save': ({ projectDir, name, text }) => run(storage.saveDraft(projectDir, name, text)),

    // Telemetry and downloaded assets
    'analytics:set_remote_config': (config) => setRemoteTelemetryConfig(appDataDir, config),
    'telemetry:error': (report) => void captureRendererError(report),
    'assets:check': () => checkAssets(folders.assetsDir),
    'assets:download': async () => {
      let last = { index: 0, count: 0 }
      try {
        await downloadAssets(folders.assetsDir, (progress) => {
          last = progress
          sendAssetProgress(progress)
        })
      } catch (error) {
        const props = { file_index: last.index, file_count: last.count }
        captureError('assets_download_failed', error, props)
        throw error
      }
    },

    // Media
    check_ffmpeg: () => run(ffmpeg.checkFfmpeg),
    probe_media: ({ filePath }) => run(ffmpeg.probeMedia(filePath)),
    get_media_duration: ({ filePath }) => run(ffmpeg.getMediaDuration(filePath)),
    detect_hardware: () => run(ffmpeg.detectHardware),
    normalize_video: ({ taskId, input }) =>
      run(ffmpeg.normalizeVideo(taskId, input, sendTaskProgress)),
    normalize_audio: ({ taskId, input }) =>
      run(ffmpeg.normalizeAudio(taskId, input, sendTaskProgress)),
    trim_audio: ({ taskId, input }) => run(ffmpeg.trimAudio(taskId, input, sendTaskProgress)),
    concat_segments: ({ taskId, input }) => run(ffmpeg.concatSegments(taskId, input)),
    mux_audio_video: ({ taskId, input }) =>
      run(ffmpeg.muxAudioVideo(taskId, input, sendTaskProgress)),
    normalize_batch: ({ batchId, input }) =>
      run(normalizeBatch(batchId, input.items, sendProgress('ffmpeg:normalize-batch-progress'))),
    cancel_task: ({ taskId }) => run(TaskState.useSync((tasks) => tasks.cancelTask(taskId))),
    render_thumbnail_overlay: NOT_BUILT,
    extract_source_frame: NOT_BUILT,
    editor_export: NOT_BUILT,
    scene_detect: NOT_BUILT,
    scene_split: NOT_BUILT,
    generate_combo_specs: (request) => run(planVideos(request)),
    estimate_max_videos: ({ storageDir, tolerance, sectionDurations }) =>
      run(storage.estimateMaxVideos(storageDir, tolerance, sectionDurations)),
    generate_batch: ({ batchId, specs, projectDir, outputDir, ...given }) => {
      const options = {
        keepAudio: given.keepAudio ?? false,
        voiceAudio: given.voiceAudio ?? true,
        sourceVolume: given.sourceVolume ?? 1,
        voiceVolume: given.voiceVolume ?? 1,
      }
      const request = { batchId, specs, projectDir, outputDir, options }
      return run(generateBatch(request, sendTaskProgress, sendProgress('ffmpeg:batch-progress')))
    },
    cancel_batch: ({ batchId }) => run(cancelBatch(batchId)),

    // Projects and storage
    list_projects: () => run(project.listProjects),
    get_projects_stats: () => run(project.getProjectsStats),
    create_project: ({ name, parentPath }) => run(project.createProject(name, parentPath)),
    rename_project: ({ projectId, newName }) => run(project.renameProject(projectId, newName)),
    delete_project: ({ projectId, deleteFiles }) =>
      run(project.deleteProject(projectId, deleteFiles)),
    update_project_timestamp: ({ projectId }) => run(project.updateProjectTimestamp(projectId)),
    get_project_dir: ({ projectId }) => run(project.getProjectDir(projectId)),
    migrate_default_project: () => run(project.migrateDefaultProject),
    get_app_data_dir: () => run(project.getAppDataDir),
    copy_file_to_project: ({ srcPath, projectDir, subfolder }) =>
      run(project.copyFileToProject(srcPath, projectDir, subfolder)),
    save_editor_scene: ({ projectDir, scene }) => run(project.saveEditorScene(projectDir, scene)),
    load_editor_scene: ({ projectDir }) => run(project.loadEditorScene(projectDir)),
    list_project_files: ({ projectDir, outputDirs }) =>
      run(project.listProjectFiles(projectDir, outputDirs)),
    cleanup_temp_files: ({ projectDir }) => run(project.cleanupTempFiles(projectDir)),
    cleanup_normalized_files: ({ projectDir }) => run(project.cleanupNormalizedFiles(projectDir)),
    init_storage: () => run(storage.initStorage),
    save_pools: ({ storageDir, pools }) => run(storage.savePools(storageDir, pools)),
    load_pools: ({ storageDir }) => run(storage.loadPools(storageDir)),
    save_workflow_state: ({ storageDir, state }) =>
      run(storage.saveWorkflowState(storageDir, state)),
    load_workflow_state: ({ storageDir }) => run(storage.loadWorkflowState(storageDir)),
    clear_workflow_state: ({ storageDir }) => run(storage.clearWorkflowState(storageDir)),
    get_normalized_items: async ({ storageDir }) => {
      vgDebugBeginRun('TẠO VIDEO')
      vgDebug(`load normalized items from ${storageDir}…`)
      const items = await run(storage.getNormalizedItems(storageDir))
      vgDebug('normalized items loaded')
      return items
    },

    // Speech, voice transfers and Google Drive
    'stt:has_model': NOT_BUILT,
    'stt:download_model': async ({ language: given }) => {
      const language = sttLanguage(given)
      try {
        await downloadSttModel(folders.assetsDir, language, sendSttProgress)
      } catch (error) {
        captureError('stt_model_download_failed', error, { language })
        throw error
      }
    },
    'voice:analyze_ref': NOT_BUILT,
    'voice:transcribe_segments': NOT_BUILT,
    'voice:upload_file': NOT_BUILT,
    'voice:download_file': NOT_BUILT,
    'drive:upload_file': NOT_BUILT,
    'drive:source_key': NOT_BUILT,
    'drive:download_file': NOT_BUILT,

    // TikTok
    'tiktok:runtime_check': NOT_BUILT,
    'tiktok:profile_create_dir': NOT_BUILT,
    'tiktok:profile_delete_dir': NOT_BUILT,
    'tiktok:profile_login': NOT_BUILT,
    'tiktok:profile_verify': NOT_BUILT,
    'tiktok:profile_logout': NOT_BUILT,
    'tiktok:upload_start': NOT_BUILT,
    'tiktok:upload_cancel': NOT_BUILT,
    'tiktok:upload_job_states': NOT_BUILT,
    'tiktok:daily_quota': NOT_BUILT,
    'tiktok:download_start': NOT_BUILT,
    'tiktok:download_cancel': NOT_BUILT,
    'tiktok:plan_list': NOT_BUILT,
    'tiktok:plan_add': NOT_BUILT,
    'tiktok:plan_remove': NOT_BUILT,

    // Push messages and the session token
    'push:start': NOT_BUILT,
    'push:stop': NOT_BUILT,
    'secrets:load': () => desktop.secrets.read(SESSION_TOKEN),
    'secrets:save': (token) => desktop.secrets.write(SESSION_TOKEN, token),
    'secrets:clear': () => desktop.secrets.remove(SESSION_TOKEN),
  }
  return answerRequests(registry)
}
