/*
 * Gives the page one function for each thing it asks of the host, all of them going through the
 * global api. Some call a method of the bridge directly; the others send a named channel, either
 * with a record built from positional parameters (operation) or with the arguments untouched
 * (recordOperation). Addresses of the service get the page's language on their way out. Since api
 * is looked up at each call, it has to exist by the first call but not when the module is loaded.
 */
import type { Bridge } from '../../common/bridge'
import type { ChannelArgs, ChannelName, ChannelResult } from '../../common/channels'
import type { OpenDialogOptions, SaveDialogOptions } from '../../common/dialogs'
import type { PushConfig } from '../../common/notifications'

/** Where there is no single record, the compiler shows this text in place of the names of its fields. */
type Fields<Name extends ChannelName> =
  ChannelArgs<Name> extends [] | [object]
    ? ChannelArgs<Name>[0]
    : Record<'This channel takes no single record: use recordOperation.', never>

/**
 * An operation whose parameters become the named fields of the channel's record, in this order.
 * It compiles only when every field of the record is named.
 */
const operation =
  <Name extends ChannelName, const Names extends (keyof Fields<Name>)[]>(
    channel: Name,
    ...names: Names &
      (keyof Fields<Name> extends Names[number]
        ? unknown
        : Exclude<keyof Fields<Name>, Names[number]>)
  ) =>
  async (
    ...values: { [Index in keyof Names]: Fields<Name>[Names[Index]] }
  ): Promise<ChannelResult<Name>> => {
    // Names and values are paired by position: invokeRenameProject('p1', 'Clips') yields {
    // projectId: 'p1', newName: 'Clips' }. Values beyond the last name are dropped, and a value
    // left out becomes a field that is undefined.
    const fields = Object.fromEntries(names.map((name, index) => [name, values[index]]))
    // Without names the channel gets no argument at all, not an empty record. This lets such an
    // operation serve directly as a query function: the context that the query passes in is
    // discarded here.
    const args: unknown = names.length > 0 ? [fields] : []
    // The surrounding function is async, so even a missing api shows up as a rejected promise and
    // not as an exception at the call.
    return api.invoke(channel, ...(args as ChannelArgs<Name>))
  }

/** An operation that takes the channel's arguments as they are. */
export const recordOperation =
  <Name extends ChannelName>(channel: Name) =>
  async (...args: ChannelArgs<Name>): Promise<ChannelResult<Name>> =>
    api.invoke(channel, ...args)

/** The pages of the service speak the language of this one, whatever that of the browser is. */
function inOwnLanguage(address: string) {
  if (!address.startsWith(`${api.serviceAddress}/`)) return address
  const url = new URL(address)
  // Replaces a language that is already in the query instead of adding a second one, and leaves
  // the other parameters and the fragment in place: /terms?a=1#b becomes /terms?a=1&language=vi#b.
  url.searchParams.set('language', document.documentElement.lang)
  return url.href
}

/** Hears of an event until the returned function is called. */
export const onHostEvent: Bridge['on'] = (event, handler) => api.on(event, handler)

// Window, application and session
export const takeTurn: Bridge['takeTurn'] = (turn) => api.takeTurn(turn)
/**
 * The direct calls of the bridge from here on are not async functions: without an api they throw
 * at the call itself, where an operation would reject.
 */
export const invokePing = () => api.ping()
export const invokeAppQuit = () => api.quit()
export const getServiceAddress = () => api.serviceAddress
export const hasOwnService = () => api.hasOwnService
export const invokeAppGetDocumentsPath = () => api.getDocumentsPath()
export const invokeAppGetVersion = () => api.getVersion()
export const invokeAppGetDeviceName = () => api.getDeviceName()
export const invokeAppIsBusy = () => api.isBusy()
export const invokeUpdaterCheck = () => api.updater.check()
export const invokeUpdaterDownloadAndInstall = () => api.updater.downloadAndInstall()
export const invokeNotifyShow = (title: string, body: string) => api.notify.show(title, body)
export const invokeWinShow = () => api.win.show()
export const invokeWinMinimize = () => api.win.minimize()
export const invokeWinMaximize = () => api.win.maximize()
export const invokeWinClose = () => api.win.close()
export const invokeWinIsMaximized = () => api.win.isMaximized()
export const onWinResized = (handler: () => void) => api.win.onResized(handler)
/** "darwin", "win32", "linux" or another name that Node.js gives the platform. */
export const hostPlatform = () => api.platform
/**
 * reportError in logging.ts depends on getting a promise here in every case: its catch can then
 * swallow a missing host as well as a refused report.
 */
export const invokeTelemetryError = recordOperation('telemetry:error')
export const invokeAppGetTelemetryInfo = () => api.getTelemetryInfo()
export const invokeAnalyticsSetRemoteConfig = recordOperation('analytics:set_remote_config')
export const invokeSecretsLoad = () => api.secrets.load()
export const invokeSecretsSave = (token: string) => api.secrets.save(token)
export const invokeSecretsClear = () => api.secrets.clear()
export const invokePushStart = (config: PushConfig) => api.push.start(config)
export const invokePushStop = () => api.push.stop()

// Dialogs, shell and files
export const invokeDialogOpen = (options: OpenDialogOptions) => api.dialog.open(options)
export const invokeDialogSave = (options: SaveDialogOptions) => api.dialog.save(options)
export const invokeShellOpenFolder = (path: string) => api.shell.openFolder(path)
export const invokeShellReveal = (path: string) => api.shell.reveal(path)
/**
 * Both ways of opening an address pass through inOwnLanguage, so a page of the service has the
 * same language in either browser. Other addresses reach the host unchanged.
 */
export const invokeShellOpenUrl = (url: string) => api.shell.openUrl(inOwnLanguage(url))
export const invokeShellOpenUrlInChrome = (url: string) =>
  api.shell.openUrlInChrome(inOwnLanguage(url))
export const invokeFsStat = (path: string) => api.fs.stat(path)
export const invokeFsExists = (path: string) => api.fs.exists(path)
export const invokeFsReaddir = (path: string) => api.fs.readdir(path)
export const invokeFsTrash = (path: string) => api.fs.trash(path)
/**
 * Answers at once and not with a promise, so components can use it while they render, as
 * VoiceWorkflowPage does for its folder button.
 */
export const joinHostPath = (...parts: string[]) => api.path.join(...parts)
export const hostPathSeparator = () => api.path.sep
/**
 * The order of the names is the order of the parameters for the callers. Where neighbours have the
 * same type, swapping them still compiles, but every existing call would then put its values into
 * the wrong fields.
 */
export const invokeDraftLoad = operation('draft:load', 'projectDir', 'name')
export const invokeDraftLook = operation('draft:look', 'projectDir', 'name')
export const invokeDraftSave = operation('draft:save', 'projectDir', 'name', 'text')
export const invokeDraftSetAside = operation('draft:set_aside', 'projectDir', 'name')

// Media
export const invokeCheckFfmpeg = operation('check_ffmpeg')
export const invokeProbeMedia = operation('probe_media', 'filePath')
export const invokeGetMediaDuration = operation('get_media_duration', 'filePath')
export const invokeMediaThumbnail = operation('media:thumbnail', 'path', 'moment')
export const invokeMediaLendCopy = operation('media:lend_copy', 'id', 'path')
export const invokeMediaReturnCopy = operation('media:return_copy', 'id')
/**
 * The caller makes up the taskId and passes it in, so it knows the id while the promise is still
 * pending. That is when invokeCancelTask needs it.
 */
export const invokeTrimAudio = operation('trim_audio', 'taskId', 'input')
export const invokeExtractSourceFrame = operation('extract_source_frame', 'input')
export const invokeRenderThumbnailOverlay = operation('render_thumbnail_overlay', 'taskId', 'input')
export const invokeEditorExport = operation('editor_export', 'taskId', 'input')
export const invokeSceneDetect = operation('scene_detect', 'taskId', 'input')
export const invokeSceneSplit = operation('scene_split', 'taskId', 'input')
export const invokeCancelTask = operation('cancel_task', 'taskId')

// Video batches
export const invokeNormalizeBatch = operation('normalize_batch', 'batchId', 'input')
export const invokeGenerateComboSpecs = operation(
  'generate_combo_specs',
  'projectDir',
  'clips',
  'count',
  'tolerance',
  'outputStartIndex',
  'sectionDurations',
)
export const invokeEstimateMaxVideos = operation(
  'estimate_max_videos',
  'storageDir',
  'tolerance',
  'sectionDurations',
)
/**
 * Takes the types of the fields from the channel's own record, so a change to the channel shows up
 * here when compiling.
 */
type Batch = Fields<'generate_batch'>
/**
 * Written out because operation would turn each option into a parameter of its own. The options
 * are merged into the same flat record, not nested under a key. They are spread last, so a stray
 * field such as projectDir among them would replace the parameter.
 */
export const invokeGenerateBatch = (
  batchId: string,
  specs: Batch['specs'],
  projectDir: string,
  outputDir: string,
  options: Pick<Batch, 'keepAudio' | 'voiceAudio' | 'sourceVolume' | 'voiceVolume'>,
) => api.invoke('generate_batch', { batchId, specs, projectDir, outputDir, ...options })
export const invokeCancelBatch = operation('cancel_batch', 'batchId')

// Downloaded programs and models
export const invokeAssetsCheck = operation('assets:check')
export const invokeAssetsDownload = operation('assets:download')

// Projects
export const invokeListProjects = operation('list_projects')
export const invokeProjectsListLost = operation('projects:list_lost')
export const invokeGetProjectsStats = operation('get_projects_stats')
export const invokeCreateProject = operation('create_project', 'name', 'parentPath')
export const invokeRenameProject = operation('rename_project', 'projectId', 'newName')
export const invokeDeleteProject = operation('delete_project', 'projectId', 'deleteFiles')
export const invokeGetProjectDir = operation('get_project_dir', 'projectId')
export const invokeFindProject = operation('find_project', 'dir')
export const invokeTakeUpProject = operation('take_up_project', 'dir', 'projectId')
export const invokeMigrateDefaultProject = operation('migrate_default_project')
export const invokeCopyFileToProject = operation(
  'copy_file_to_project',
  'srcPath',
  'projectDir',
  'subfolder',
)
export const invokeListProjectFiles = operation('list_project_files', 'projectDir', 'outputDirs')
export const invokeCleanupNormalizedFiles = operation('cleanup_normalized_files', 'projectDir')
export const invokeEditorNoteImports = recordOperation('editor:note_imports')
export const invokeEditorKeepMedia = operation('editor:keep_media', 'projectDir', 'assetId', 'path')
export const invokeEditorTrashOtherMedia = operation(
  'editor:trash_other_media',
  'projectDir',
  'assetIds',
)

// Media pools and workflows
export const invokeInitStorage = operation('init_storage')
export const invokeSavePools = operation('save_pools', 'storageDir', 'pools')
export const invokeLoadPools = operation('load_pools', 'storageDir')
export const invokeGetNormalizedItems = operation('get_normalized_items', 'storageDir')
export const invokeSaveWorkflowState = operation('save_workflow_state', 'storageDir', 'state')
export const invokeClearWorkflowState = operation('clear_workflow_state', 'storageDir')

// Voice and speech
export const invokeVoiceUploadFile = operation(
  'voice:upload_file',
  'url',
  'contentType',
  'filePath',
)
export const invokeVoiceDownloadFile = operation('voice:download_file', 'url', 'savePath')
export const invokeVoiceAnalyzeRef = operation('voice:analyze_ref', 'filePath', 'language')
export const invokeVoiceTranscribeSegments = recordOperation('voice:transcribe_segments')
export const invokeSttHasModel = operation('stt:has_model', 'language')
export const invokeSttKnowsWords = operation('stt:knows_words', 'language')
export const invokeModelsState = operation('models:state', 'model')
export const invokeModelsTerms = operation('models:terms', 'model')
export const invokeModelsFetch = operation('models:fetch', 'model', 'taskId')
/**
 * Resolves when the host has answered the request, and rejects with the host's error if the
 * download fails. Progress arrives separately, as events, and reaches onProgress only in between.
 */
export async function invokeSttDownloadModel(
  language: string,
  onProgress: (progress: { received: number; total: number }) => void,
): Promise<void> {
  // Listening starts before the request is sent, so that no early progress is missed.
  const unsubscribe = onHostEvent('stt:download_progress', (progress) =>
    onProgress({
      received: numberOr0(progress?.received),
      total: numberOr0(progress?.total),
    }),
  )
  try {
    // The await is needed: if the promise were merely returned, the finally block would run at
    // once and end the listening before the download had progressed.
    await api.invoke('stt:download_model', { language })
  } finally {
    // Runs after success and failure alike; without it each download would leave a handler behind
    // that goes on calling its onProgress. An error still reaches the caller.
    unsubscribe()
  }
}
/**
 * Payloads are not taken at their word: { received: '5', total: 100 } is reported as 0 of 100, and
 * a null payload as 0 of 0. Whoever computes a share from this has to expect a total of 0.
 */
const numberOr0 = (value: unknown) => (typeof value === 'number' ? value : 0)

// Google Drive
export const invokeDriveSourceKey = operation('drive:source_key', 'filePath')
export const invokeDriveUploadFile = operation('drive:upload_file', 'sessionUri', 'filePath')
export const invokeDriveDownloadFile = operation(
  'drive:download_file',
  'fileId',
  'fileName',
  'accessToken',
  'bytes',
)

// Videos of TikTok channels
export const invokeTiktokDownloadStart = recordOperation('tiktok:download_start')
export const invokeTiktokDownloadCancel = recordOperation('tiktok:download_cancel')

// TikTok; what needs the session is in ui/tiktok/tiktokClient.ts
export const invokeTiktokRuntimeCheck = operation('tiktok:runtime_check')
export const invokeTiktokProfileCreateDir = operation('tiktok:profile_create_dir', 'profileId')
export const invokeTiktokProfileDeleteDir = operation('tiktok:profile_delete_dir', 'userDataDir')
/**
 * The page's language is only the default. The caller's record is spread after it, so a language
 * given there wins, even one that is explicitly undefined.
 */
export const invokeTiktokProfileLogin = (browser: ChannelArgs<'tiktok:profile_login'>[0]) =>
  api.invoke('tiktok:profile_login', { language: document.documentElement.lang, ...browser })
/**
 * Merges the language in the same order as the login does.
 */
export const invokeTiktokProfileShowPosts = (
  browser: ChannelArgs<'tiktok:profile_show_posts'>[0],
) =>
  api.invoke('tiktok:profile_show_posts', { language: document.documentElement.lang, ...browser })
export const invokeTiktokProfileVerify = recordOperation('tiktok:profile_verify')
export const invokeTiktokProfileLogout = recordOperation('tiktok:profile_logout')
export const invokeTiktokUploadCancel = operation('tiktok:upload_cancel', 'jobId')
export const invokeTiktokWindowShow = operation('tiktok:window_show', 'jobId')
export const invokeTiktokWindowNotify = operation('tiktok:window_notify', 'jobId', 'title', 'body')
export const invokeTiktokUploadJobStates = operation('tiktok:upload_job_states')
export const invokeTiktokJobsList = operation('tiktok:jobs_list')
export const invokeTiktokJobsSave = operation('tiktok:jobs_save', 'projectId', 'jobs')
/**
 * Forwards whatever it is given, unlike an operation without names. As a query function it
 * therefore needs a wrapper, or the query's context would be sent to the host as an argument.
 */
export const invokeTiktokPlanList = recordOperation('tiktok:plan_list')
export const invokeTiktokPlanAdd = operation('tiktok:plan_add', 'entries')
export const invokeTiktokPlanRemove = operation('tiktok:plan_remove', 'ids')
export const invokeTiktokHeldList = operation('tiktok:held_list', 'projectId')
export const invokeTiktokHeldSave = operation('tiktok:held_save', 'projectId', 'ids')
export const invokeTiktokHeldNote = operation('tiktok:held_note', 'videos', 'isHeld')
export const invokeTiktokProfilesList = operation('tiktok:profiles_list')
export const invokeTiktokProfilesSave = operation('tiktok:profiles_save', 'profiles')
export const invokeTiktokPostedList = operation('tiktok:posted_list')
export const invokeTiktokPostedAdd = operation('tiktok:posted_add', 'posted')
export const invokeTiktokStartedList = operation('tiktok:started_list', 'projectDir')
export const invokeTiktokStartedSave = operation('tiktok:started_save', 'projectDir', 'videos')
export const invokeTiktokRecordsDamaged = operation('tiktok:records_damaged')
export const invokeTiktokSiteAnswers = operation('tiktok:site_answers')
