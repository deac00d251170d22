/** The templates of titles, in the order in which they are offered. */
export const TEMPLATE_IDS = [
  'tiktok-torn',
  'tiktok-gradient',
  'tiktok-intro',
  'tiktok-news',
  'tiktok-comment',
  'custom',
  'freeform',
] as const

export type TemplateId = (typeof TEMPLATE_IDS)[number]

/** A record with something for each template. */
export const forEachTemplate = <Value>(make: (id: TemplateId) => Value) =>
  Object.fromEntries(TEMPLATE_IDS.map((id) => [id, make(id)])) as Record<TemplateId, Value>

/** What was made with a template that no longer exists becomes a torn title. */
export const knownTemplate = (id: string | null): TemplateId =>
  TEMPLATE_IDS.find((known) => known === id) ?? 'tiktok-torn'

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
