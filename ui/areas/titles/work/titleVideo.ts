import type { SceneSettings } from '../../../../common/scenes/edits'
import type { TemplateId } from '../../../../common/titles'
import type { FreeformLayer } from '../../../../common/titles/freeformConfig'
import type { VideoFault } from '../../../media/videoFiles'
import type { LatestExport } from '../../../project/exportWorkflow/latestExport'
import type { ExportRun, ExportSummary } from '../../../project/exportWorkflow/videoExport'
import type { TextClip } from '../clips/textClip'
import type { TextLook } from '../clips/textLook'
import type { TemplateTimeLimit } from './timeLimit'
import type { Title, TitleConfig, TitleContent } from './titleTemplates'

/** A video that gets a title. */
export interface TitleVideo {
  id: string
  path: string
  fileName: string
  /** What it says of its own with the present template. */
  content: TitleContent
  /** The user has written it for this video. */
  contentEdited: boolean
  /** The same of the templates that were chosen before. */
  stash: Partial<Record<TemplateId, { content: TitleContent; edited: boolean }>>
  /** Null until it is known. */
  durationSec: number | null
  /** Keeps it from being exported. */
  fault?: VideoFault
  exported?: LatestExport
  /** What it shows for a time of its own, in the order of `sortTextClips`. */
  texts: TextClip[]
  /** How its speech is being written down, or why that gave nothing. */
  captionStage: CaptionStage
}

export type CaptionStage = 'idle' | 'running' | 'empty' | 'unclear' | 'error'

/** What came of writing down what is said: how many videos now have captions, and how many don't. */
export interface CaptionRunSummary {
  done: number
  /** Nothing is said in them. */
  empty: number
  /** Somebody speaks in them, but no word was understood. */
  unclear: number
  failed: number
  total: number
}

/** The selected video, or all of them. */
export type ClipScope = 'video' | 'all'

export type TitleFormat = SceneSettings['format']

/** A design that was saved, with the look of captions. */
export interface SavedTitle extends Title {
  name: string
  captionLook: TextLook
}

/** How the titles of a project look, and could look. */
export interface TitleDesigns {
  /** Of each template, whichever is the present one. */
  designs: Record<TemplateId, TitleConfig>
  /** Of each template, the tile of the picker that its design is from. */
  tiles: Record<TemplateId, string>
  /** What the user has made of the designs of other tiles, by these. */
  changed: Record<string, Title>
  /** Of the tiles above, the designs that were saved, as they came. */
  saved: Record<string, SavedTitle>
}

export interface TitleState extends TitleDesigns {
  templateId: TemplateId
  /** The design of all videos. */
  sharedConfig: TitleConfig
  /** The present template and those that the user has written in, but for the free one. */
  fixedTemplates: TemplateId[]
  videos: TitleVideo[]
  /** Those that are there with their titles as they are now. */
  exported: TitleVideo[]
  /** The first one until the user chooses another; null where there is none. */
  selectedVideo: TitleVideo | null
  /** The design with what the selected video says. */
  selectedConfig: TitleConfig
  format: TitleFormat
  /** Whether the design has anything to show. */
  templateReady: boolean
  timeLimit: TemplateTimeLimit | null
  startTooLate: boolean
  /** The layers whose pictures are no longer there. */
  missingPictures: FreeformLayer[]
  canRender: boolean
  rendering: boolean
  run: ExportRun<TitleVideo> | null
  /** Of the last export, until the list or the template changes, or any title after all went well. */
  summary: ExportSummary | null
  /** Of captions to come. */
  captionLook: TextLook
  /** Which video is being listened to; null while none is. */
  captionProgress: { current: number; total: number } | null
  /** Of the last time. */
  captionSummary: CaptionRunSummary | null
  canUndo: boolean
  canRedo: boolean
}

export interface TitleActions {
  handleAddVideos(paths: string[]): void
  handleRemoveVideo(id: string): void
  handleClearVideos(): void
  /** Clears the list as well, and forgets all designs. */
  handleStartOver(): void
  handleSelectVideo(id: string): void
  /** Chooses a template with its latest design. The texts of the videos move to it, as with `handleTile`. */
  handleTemplate(templateId: TemplateId): void
  /** Chooses the design of a tile of the picker; one that was `saved` has to be given the first time. */
  handleTile(tile: string, saved?: SavedTitle): void
  /** Takes back what the user has made of the present design. */
  handleOriginal(): void
  handleSharedConfigChange(config: TitleConfig): void
  /** Of the selected video; what else a configuration holds is left out. */
  handleContentChange(content: object): void
  /** All clips of the selected video. */
  handleClipsChange(clips: TextClip[]): void
  /** Gives all clips of its lane the look of this one; captions for all videos also when they are new. */
  handleApplyLook(clip: TextClip, scope: ClipScope): void
  handleClearCaptions(scope: ClipScope): void
  /** Writes down what is said in the videos that have no captions. */
  handleAutoCaption(): void
  /** Does so once more, in place of the captions that a video has. */
  handleRecaption(id: string): void
  /** Lets all videos say what the selected one says. */
  handleApplyToAll(): void
  handleFormatChange(format: TitleFormat): void
  handleRender(): void
  handleRenderOnly(ids: string[]): void
  /** Ends the export. What it has saved so far stays. */
  handleCancel(): void
  /** Answers the paths of the videos that say something else now, as does `handleRedo`. */
  handleUndo(): string[]
  handleRedo(): string[]
}
