/** The templates that nobody can draw yet. */
export const TEMPLATES_TO_COME = [
  'tiktok-gradient',
  'tiktok-intro',
  'tiktok-news',
  'tiktok-comment',
  'custom',
]

/** A title to be drawn over a video. */
export interface OverlayRenderInput {
  template_id: string
  /** The template's settings: base64 of their JSON text. */
  config_b64: string
  input_path: string
  output_path: string
  subtitles?: SubtitleOverlay[]
}

/** One line of text, already drawn. */
export interface SubtitleOverlay {
  png_b64: string
  /** Top-left corner on the 1080×1920 canvas, as is `y`. */
  x: number
  y: number
  /** The line shows from here to `end_sec` of the video. */
  start_sec: number
  end_sec: number
}
