import { z } from 'zod'
import { text } from './checks'
import type { ClipAnimation, TransitionKind } from './editor/animations'
import type { ChromaKey } from './editor/chroma'
import type { ClipEffect, ColorGrade } from './editor/looks'
import type { ClipMotion } from './editor/motions'
import type { CropRect } from './media'

/** On which pictures, texts and shapes are placed, in pixels. */
export const DESIGN_CANVAS = { width: 1080, height: 1920 }

/**
 * The video editor's document. Times are in seconds, sizes and positions in pixels of the
 * 1080×1920 canvas, colours "#rrggbb". An absent field means that the feature is off.
 */
export interface EditorScene {
  version: 1
  projectName: string
  /** The lanes from top to bottom; the first is drawn over the others. */
  tracks: EditorTrack[]
  clips: EditorClip[]
  assets: SavedAsset[]
}

export interface EditorTrack {
  id: string
  kind: 'visual' | 'audio'
  name: string
  hidden: boolean
  locked: boolean
  muted: boolean
}

/** A media file, without the address from which the page plays it. */
export interface SavedAsset {
  id: string
  name: string
  kind: MediaKind
  /** Null when the platform gave no path. */
  filePath: string | null
  durationSec: number
  width: number
  height: number
}

export type MediaKind = 'video' | 'image' | 'audio'

/** A file outside of the project that is to be copied into it. */
export const importedFile = z.object({ projectDir: text, assetId: text, path: text })
export type ImportedFile = z.infer<typeof importedFile>

export interface EditorClip {
  id: string
  trackId: string
  /** Empty for texts and shapes. */
  assetId: string
  startSec: number
  durationSec: number
  /** The seconds of the source between which the clip plays. */
  inSec: number
  outSec: number
  transform: ClipTransform
  /** 0 to 1. */
  volume: number
  speed: number
  fadeInSec: number
  fadeOutSec: number
  text?: TextSpec
  shape?: ShapeSpec
  karaoke?: KaraokeTiming
  /** How the clip enters. */
  transition?: ClipAnimation
  /** How the clip leaves. */
  exit?: ClipAnimation
  color?: ColorGrade
  motion?: ClipMotion
  fx?: ClipEffect
  chroma?: ChromaKey
  crop?: CropRect
  audioFx?: ClipAudioFx
  /** Shows this one frame for the whole length. */
  freeze?: { sourceSec: number }
  reverse?: boolean
  /** The clip's own sound is off, as after detaching it. */
  silent?: boolean
}

export interface ClipTransform {
  /** From the centre of the canvas to that of the clip, as is `y`. */
  x: number
  y: number
  scale: number
  /** Degrees, clockwise. */
  rotation: number
  opacity: number
  fitMode: 'contain' | 'cover'
}

export interface TextSpec {
  content: string
  /** As in a style sheet. */
  fontFamily: string
  fontSize: number
  fontWeight: 500 | 700 | 900
  color: string
  align: 'left' | 'center' | 'right'
  /** The box behind each line. */
  background: string | null
  stroke: string | null
}

/** So many letters more than fill the picture in the smallest size. Whatever follows them is not drawn. */
export const LONGEST_CLIP_TEXT = 5000

export const DEFAULT_CLIP_TRANSFORM: ClipTransform = {
  x: 0,
  y: 0,
  scale: 1,
  rotation: 0,
  opacity: 1,
  fitMode: 'contain',
}

export interface ShapeSpec {
  kind: 'rectangle' | 'ellipse' | 'line' | 'arrow'
  widthPx: number
  /** 0 for lines and arrows. */
  heightPx: number
  fill: string | null
  stroke: string | null
  strokeWidth: number
  cornerRadius: number
}

export interface KaraokeTiming {
  words: KaraokeWord[]
  /** The colour of the word being spoken. */
  color: string
}

/** Times count from the start of the clip. */
export interface KaraokeWord {
  text: string
  startSec: number
  endSec: number
}

export interface ClipAudioFx {
  denoise: boolean
  enhance: boolean
  /** The sound gives way while others are heard. */
  duck: boolean
}

export type ExportFormat = 'mp4' | 'mov' | 'mp3' | 'wav'

export interface EditorExportInput {
  clips: ExportClip[]
  width?: number
  height?: number
  fps?: number
  format?: ExportFormat
  output_path: string
}

/** One source, picture layer or sound of the exported file. */
export interface ExportClip {
  kind: MediaKind
  /** Empty when `png_b64` carries the picture. */
  input_path: string
  /** Where in the source to begin. */
  in_sec: number
  start_sec: number
  duration_sec: number
  speed: number
  reverse?: boolean
  fade_in_sec: number
  fade_out_sec: number
  freeze?: { source_sec: number }
  /** Present when the clip is seen. */
  visual?: ExportVisual
  /** Present when the clip is heard. */
  audio?: ExportAudio
  png_b64?: string
}

/** Some seconds of the exported file. */
export interface ExportSpan {
  start_sec: number
  end_sec: number
}

export interface ExportVisual {
  draw_w: number
  draw_h: number
  /** From the top-left corner of the canvas, as is `center_y`. */
  center_x: number
  center_y: number
  rotation_deg: number
  opacity: number
  /** Higher covers lower; may be a fraction. */
  z_order: number
  /** When it is seen, if not all the time: another clip of its lane may cover it. */
  seen?: ExportSpan[]
  /** The point about which pop and punch scale the clip, from the centre of the canvas. */
  pivot_x?: number
  pivot_y?: number
  crop?: CropRect
  color?: ColorGrade
  chroma?: ChromaKey
  motion?: ClipMotion
  fx?: ClipEffect
  transition?: ExportAnimation
  exit?: ExportAnimation
}

export interface ExportAnimation {
  kind: TransitionKind
  duration_sec: number
}

export interface ExportAudio extends Partial<ClipAudioFx> {
  /** 0 to 1; absent for 1. */
  volume?: number
  /** When it is heard, if not all the time. */
  heard?: ExportSpan[]
}

/** A photo that the page is to draw for the exported file. */
export interface WantedPhoto {
  path: string
  /** In pixels. One that has fewer stays as it is. */
  width: number
}

export interface EditorExportProgress {
  task_id: string
  stage: 'encoding'
  clip_index: number
  clip_count: number
  percent: number
}
