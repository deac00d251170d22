import { z } from 'zod'
import type { AssetCheck } from './assets'
import { flag, list, number, record, text } from './checks'
import type { OpenDialogOptions, SaveDialogOptions } from './dialogs'
import { downloadRequest } from './downloader'
import { type EditorExportInput, importedFile } from './editor'
import type { FileStat } from './files'
import type {
  FfmpegStatus,
  HwInfo,
  MediaDuration,
  MediaInfo,
  TaskResult,
  TrimAudioInput,
} from './media'
import type { PushConfig } from './notifications'
import type { ProjectFiles, ProjectMeta, ProjectStats, TakenUpProject } from './projects'
import { type PublicModelState, publicModel } from './publicModels'
import type {
  SceneDetectInput,
  SceneDetectResult,
  SceneSplitInput,
  SceneSplitResult,
} from './scenes'
import { type SttAnalysis, speechSpan, type Transcript } from './speech'
import type { RemoteTelemetryConfig, RendererErrorReport, TelemetryInfo } from './telemetry'
import {
  apiSession,
  type DailyQuota,
  type PostedVideos,
  postedVideo,
  profileBrowser,
  type QuotaAccount,
  type StartedOnComputers,
  startedVideo,
  type TikTokLoginResult,
  type TikTokProfile,
  type TikTokRuntimeStatus,
  type TikTokVerifyResult,
  tiktokProfile,
  type UploadJob,
  type UploadJobStates,
  type UploadPlanEntry,
  type UploadResult,
  uploadJob,
  uploadPlanEntry,
  uploadStartRequest,
} from './tiktok'
import type { OverlayRenderInput } from './titles'
import type { UpdateCheckResult } from './updates'
import type {
  ClipSet,
  ComboResult,
  ComboSpec,
  ConcatInput,
  MaxVideosEstimate,
  MediaPools,
  MuxInput,
  NormalizeAudioInput,
  NormalizeItem,
  NormalizeResult,
  NormalizeVideoInput,
  SectionDurations,
  WorkflowState,
} from './videos'

/** One request channel: how its arguments are checked, and the type of its answer. */
export interface Channel<Args extends z.ZodType[] = z.ZodType[], Result = unknown> {
  args: Args
  /** Carries the type only; it has no value. */
  result?: Result
}

const takes = <Args extends z.ZodType[]>(...args: Args) => ({
  answers: <Result = void>(): Channel<Args, Result> => ({ args }),
})

const task = <Input extends object>() => z.object({ taskId: text, input: record<Input>() })

/**
 * Every request the page may make of the host, by the room of `host/commands/` that answers it. The
 * bridge's allow-list, the page's client and the host's registry are derived from this table.
 */
export const rooms = {
  desktop: {
    ping: takes().answers<string>(),
    'win:show': takes().answers(),
    'win:minimize': takes().answers(),
    'win:maximize': takes().answers(),
    'win:close': takes().answers(),
    'win:isMaximized': takes().answers<boolean>(),
    'app:quit': takes().answers(),
    'app:isBusy': takes().answers<boolean>(),
    'app:isPackaged': takes().answers<boolean>(),
    'app:getDocumentsPath': takes().answers<string>(),
    'app:getVersion': takes().answers<string>(),
    'app:getDeviceName': takes().answers<string>(),
    'app:getTelemetryInfo': takes().answers<TelemetryInfo>(),
    'notify:show': takes(z.object({ title: text, body: text })).answers(),
    'updater:check': takes().answers<UpdateCheckResult>(),
    'updater:downloadAndInstall': takes().answers(),
    'dialog:open': takes(record<OpenDialogOptions>()).answers<string | string[] | null>(),
    'dialog:save': takes(record<SaveDialogOptions>()).answers<string | null>(),
    'shell:reveal': takes(text).answers(),
    'shell:openFolder': takes(text).answers(),
    'shell:openUrl': takes(text).answers(),
    'shell:openUrlInChrome': takes(text).answers(),
    'fs:stat': takes(text).answers<FileStat>(),
    'fs:exists': takes(text).answers<boolean>(),
    'fs:readdir': takes(text).answers<string[]>(),
    'fs:trash': takes(text).answers(),
    'analytics:set_remote_config': takes(record<RemoteTelemetryConfig>()).answers(),
    'telemetry:error': takes(record<RendererErrorReport>()).answers(),
    'push:start': takes(record<PushConfig>()).answers<string | null>(),
    'push:stop': takes().answers(),
    'secrets:load': takes().answers<string | null>(),
    'secrets:save': takes(text).answers(),
    'secrets:clear': takes().answers(),
  },

  downloads: {
    'assets:check': takes().answers<AssetCheck>(),
    'assets:download': takes().answers(),
    'stt:has_model': takes(z.object({ language: text })).answers<boolean>(),
    /** Else a text of its analysis is made up, and captions are refused. */
    'stt:knows_words': takes(z.object({ language: text })).answers<boolean>(),
    'stt:download_model': takes(z.object({ language: text })).answers(),
    'models:state': takes(z.object({ model: publicModel })).answers<PublicModelState>(),
    /** What the user has to agree to before the model is fetched; empty where that is nothing. */
    'models:terms': takes(z.object({ model: publicModel })).answers<string>(),
    /** Can be cancelled as the task of this id. */
    'models:fetch': takes(z.object({ model: publicModel, taskId: text })).answers(),
  },

  projects: {
    list_projects: takes().answers<ProjectMeta[]>(),
    /** Whether a damaged file has cost the user the list, and there is no project since. */
    'projects:list_lost': takes().answers<boolean>(),
    get_projects_stats: takes().answers<ProjectStats[]>(),
    create_project: takes(z.object({ name: text, parentPath: text })).answers<ProjectMeta>(),
    rename_project: takes(z.object({ projectId: text, newName: text })).answers(),
    delete_project: takes(z.object({ projectId: text, deleteFiles: flag })).answers(),
    update_project_timestamp: takes(z.object({ projectId: text })).answers(),
    get_project_dir: takes(z.object({ projectId: text })).answers<string>(),
    find_project: takes(z.object({ dir: text })).answers<ProjectMeta | null>(),
    take_up_project: takes(
      z.object({ dir: text, projectId: text.optional() }),
    ).answers<TakenUpProject>(),
    migrate_default_project: takes().answers<ProjectMeta | null>(),
    get_app_data_dir: takes().answers<string>(),
    copy_file_to_project: takes(
      z.object({ srcPath: text, projectDir: text, subfolder: text }),
    ).answers<string>(),
    list_project_files: takes(
      z.object({ projectDir: text, outputDirs: z.array(text) }),
    ).answers<ProjectFiles>(),
    cleanup_temp_files: takes(z.object({ projectDir: text })).answers(),
    cleanup_normalized_files: takes(z.object({ projectDir: text })).answers(),
    /**
     * Answers null only where there is none; fails while it can't be read. A save replaces what was last loaded, so
     * whoever doesn't go on with it only looks.
     */
    'draft:load': takes(z.object({ projectDir: text, name: text })).answers<string | null>(),
    'draft:look': takes(z.object({ projectDir: text, name: text })).answers<string | null>(),
    'draft:save': takes(z.object({ projectDir: text, name: text, text })).answers(),
    /** Keeps what can't be used under another name, as the next save would replace it. */
    'draft:set_aside': takes(z.object({ projectDir: text, name: text })).answers(),
  },

  media: {
    check_ffmpeg: takes().answers<FfmpegStatus>(),
    probe_media: takes(z.object({ filePath: text })).answers<MediaInfo>(),
    get_media_duration: takes(z.object({ filePath: text })).answers<MediaDuration>(),
    detect_hardware: takes().answers<HwInfo>(),
    'media:read': takes(z.object({ path: text })).answers<Uint8Array<ArrayBuffer>>(),
    /** As a JPEG, of a film that the page can't decode. */
    'media:thumbnail': takes(z.object({ path: text, moment: number })).answers<
      Uint8Array<ArrayBuffer>
    >(),
    /** Has a film, sound or photo copied that the page can't show. Answers when the page has returned the copy. */
    'media:lend_copy': takes(z.object({ id: text, path: text })).answers(),
    'media:return_copy': takes(z.object({ id: text })).answers(),
    trim_audio: takes(task<TrimAudioInput>()).answers<TaskResult>(),
    cancel_task: takes(z.object({ taskId: text })).answers<boolean>(),
  },

  videos: {
    init_storage: takes().answers<string>(),
    save_pools: takes(z.object({ storageDir: text, pools: record<MediaPools>() })).answers(),
    load_pools: takes(z.object({ storageDir: text })).answers<MediaPools | null>(),
    save_workflow_state: takes(
      z.object({ storageDir: text, state: record<WorkflowState>() }),
    ).answers(),
    load_workflow_state: takes(z.object({ storageDir: text })).answers<WorkflowState>(),
    clear_workflow_state: takes(z.object({ storageDir: text })).answers(),
    normalize_video: takes(task<NormalizeVideoInput>()).answers<TaskResult>(),
    normalize_audio: takes(task<NormalizeAudioInput>()).answers<TaskResult>(),
    normalize_batch: takes(
      z.object({ batchId: text, input: z.object({ items: list<NormalizeItem>() }) }),
    ).answers<NormalizeResult[]>(),
    get_normalized_items: takes(z.object({ storageDir: text })).answers<ClipSet>(),
    estimate_max_videos: takes(
      z.object({
        storageDir: text,
        tolerance: number,
        sectionDurations: record<SectionDurations>().optional(),
      }),
    ).answers<MaxVideosEstimate>(),
    generate_combo_specs: takes(
      z.object({
        projectDir: text,
        clips: record<ClipSet>(),
        count: number,
        tolerance: number,
        outputStartIndex: number.optional(),
        sectionDurations: record<SectionDurations>().optional(),
      }),
    ).answers<ComboResult>(),
    generate_batch: takes(
      z.object({
        batchId: text,
        specs: list<ComboSpec>(),
        projectDir: text,
        outputDir: text,
        keepAudio: flag.optional(),
        voiceAudio: flag.optional(),
        // A volume that is not a number arrives as null, for want of a word for it in JSON.
        sourceVolume: number.nullish(),
        voiceVolume: number.nullish(),
      }),
    ).answers<TaskResult[]>(),
    cancel_batch: takes(z.object({ batchId: text })).answers(),
    concat_segments: takes(task<ConcatInput>()).answers<TaskResult>(),
    mux_audio_video: takes(task<MuxInput>()).answers<TaskResult>(),
    'debug:reveal_video_gen_log': takes().answers(),
  },

  scenes: {
    scene_detect: takes(task<SceneDetectInput>()).answers<SceneDetectResult>(),
    scene_split: takes(task<SceneSplitInput>()).answers<SceneSplitResult>(),
    extract_source_frame: takes(
      z.object({ input: z.object({ input_path: text }) }),
    ).answers<string>(),
  },

  titles: {
    render_thumbnail_overlay: takes(task<OverlayRenderInput>()).answers<TaskResult>(),
  },

  editor: {
    /** To be told before a document names these files: no others are copied, or held when their tool deletes them. */
    'editor:note_imports': takes(z.array(importedFile)).answers(),
    /** Copies a file that the editor plays into the project, and answers where it is. */
    'editor:keep_media': takes(importedFile).answers<string | null>(),
    /** Puts the copies of all other files into the trash. */
    'editor:trash_other_media': takes(
      z.object({ projectDir: text, assetIds: z.array(text) }),
    ).answers(),
    editor_export: takes(task<EditorExportInput>()).answers<TaskResult>(),
  },

  voice: {
    'voice:analyze_ref': takes(z.object({ filePath: text, language: text })).answers<SttAnalysis>(),
    /** All times are those of the whole file, also where only a part of it is listened to. */
    'voice:transcribe_segments': takes(
      z.object({ filePath: text, part: speechSpan.optional(), taskId: text.optional() }),
    ).answers<Transcript>(),
    'voice:upload_file': takes(
      z.object({ url: text, contentType: text.optional(), filePath: text }),
    ).answers(),
    'voice:download_file': takes(z.object({ url: text, savePath: text })).answers(),
  },

  drive: {
    'drive:upload_file': takes(z.object({ sessionUri: text, filePath: text })).answers<string>(),
    'drive:source_key': takes(z.object({ filePath: text })).answers<string>(),
    'drive:download_file': takes(
      z.object({ fileId: text, fileName: text, accessToken: text, bytes: number.optional() }),
    ).answers<string>(),
  },

  downloader: {
    'tiktok:download_start': takes(downloadRequest).answers<{ jobId: string; savePath: string }>(),
    /** With the path, it also removes what a killed host had received. */
    'tiktok:download_cancel': takes(z.object({ jobId: text, savePath: text.optional() })).answers(),
  },

  tiktok: {
    'tiktok:runtime_check': takes().answers<TikTokRuntimeStatus>(),
    'tiktok:profile_create_dir': takes(z.object({ profileId: text })).answers<string>(),
    'tiktok:profile_delete_dir': takes(z.object({ userDataDir: text })).answers(),
    /** Answers null when the user closed the browser without signing in. */
    'tiktok:profile_login': takes(
      profileBrowser.extend({ language: text.optional() }),
    ).answers<TikTokLoginResult | null>(),
    /** Shows the user the account's list on TikTok. Answers when they have closed it; asked again, it comes forward. */
    'tiktok:profile_show_posts': takes(
      profileBrowser.extend({ language: text.optional() }),
    ).answers(),
    'tiktok:profile_verify': takes(profileBrowser).answers<TikTokVerifyResult>(),
    'tiktok:profile_logout': takes(profileBrowser).answers(),
    'tiktok:upload_start': takes(uploadStartRequest, apiSession).answers<UploadResult>(),
    'tiktok:upload_cancel': takes(z.object({ jobId: text })).answers(),
    /** Brings the window of a job forward in which TikTok waits for the user. */
    'tiktok:window_show': takes(z.object({ jobId: text })).answers(),
    /** Shows a notification that does so when it is pressed. */
    'tiktok:window_notify': takes(z.object({ jobId: text, title: text, body: text })).answers(),
    'tiktok:upload_job_states': takes().answers<UploadJobStates>(),
    'tiktok:daily_quota': takes(
      z.object({ accounts: list<QuotaAccount>().optional() }),
      apiSession,
    ).answers<DailyQuota>(),
    /** By project: what is to be posted today, and what was lately. */
    'tiktok:jobs_list': takes().answers<Record<string, UploadJob[]>>(),
    'tiktok:jobs_save': takes(z.object({ projectId: text, jobs: z.array(uploadJob) })).answers(),
    /** Without a project, of all. */
    'tiktok:plan_list': takes(z.object({ projectId: text.optional() })).answers<
      UploadPlanEntry[]
    >(),
    'tiktok:plan_add': takes(z.object({ entries: z.array(uploadPlanEntry) })).answers<
      UploadPlanEntry[]
    >(),
    'tiktok:plan_remove': takes(z.object({ ids: z.array(text) })).answers(),
    /** The ids of videos that wait for a new file before they are posted. */
    'tiktok:held_list': takes(z.object({ projectId: text })).answers<string[]>(),
    'tiktok:held_save': takes(z.object({ projectId: text, ids: z.array(text) })).answers(),
    /** The same for some of them, of any projects. */
    'tiktok:held_note': takes(
      z.object({
        videos: z.array(z.object({ projectId: text, id: text })),
        isHeld: z.boolean(),
      }),
    ).answers(),
    /** The accounts; null when none were ever kept. */
    'tiktok:profiles_list': takes().answers<TikTokProfile[] | null>(),
    'tiktok:profiles_save': takes(z.object({ profiles: z.array(tiktokProfile) })).answers(),
    /** What was posted from any project; null when nothing was ever kept. */
    'tiktok:posted_list': takes().answers<PostedVideos | null>(),
    'tiktok:posted_add': takes(z.object({ posted: z.record(text, postedVideo) })).answers(),
    'tiktok:started_list': takes(z.object({ projectDir: text })).answers<StartedOnComputers>(),
    /** Replaces what this computer has noted of itself. */
    'tiktok:started_save': takes(
      z.object({ projectDir: text, videos: z.record(text, startedVideo) }),
    ).answers(),
    /** Whether any of these records was damaged, so that something may be missing. That is told once. */
    'tiktok:records_damaged': takes().answers<boolean>(),
    /** Whether TikTok can be reached. No browser is opened for that. */
    'tiktok:site_answers': takes().answers<boolean>(),
  },
}

/** Requests that only a member of the bridge can make; `invoke` refuses them. */
const MEMBERS_ONLY = [
  'push:start',
  'push:stop',
  'secrets:load',
  'secrets:save',
  'secrets:clear',
] as const

type AllOf<Union> = (Union extends unknown ? (one: Union) => void : never) extends (
  all: infer All,
) => void
  ? All
  : never
type Channels = AllOf<(typeof rooms)[keyof typeof rooms]>
export const channels = Object.assign({}, ...Object.values(rooms)) as Channels

export type AnyChannelName = keyof Channels
export type ChannelName = Exclude<AnyChannelName, (typeof MEMBERS_ONLY)[number]>

/** The channels of `invoke`. */
export const CHANNEL_NAMES = (Object.keys(channels) as AnyChannelName[]).filter(
  (name): name is ChannelName => !(MEMBERS_ONLY as readonly string[]).includes(name),
)

type Inferred<Args extends z.ZodType[]> = { [Index in keyof Args]: z.infer<Args[Index]> }
/** The arguments of a channel, as a tuple. */
export type ChannelArgs<Name extends AnyChannelName> = Inferred<Channels[Name]['args']>
export type ChannelResult<Name extends AnyChannelName> = Exclude<
  Channels[Name]['result'],
  undefined
>
