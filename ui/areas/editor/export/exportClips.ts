/*
 * Turns an editor document into the flat list of clips that the host makes a file of. Clips with a
 * media file are described by their path, times and effects, while texts, shapes and lit karaoke
 * words are drawn here and sent as pictures. The place of a clip among the shown clips becomes its
 * z_order, and this one numbering holds for media and overlays alike. Positions are moved from the
 * middle of the design canvas to its corner, and values that would change nothing are left out.
 */
import { clamp } from '../../../../common/arithmetic'
import {
  type ClipTransform,
  DESIGN_CANVAS,
  type EditorClip,
  type ExportAnimation,
  type ExportAudio,
  type ExportClip,
  type ExportSpan,
  type ExportVisual,
  type SavedAsset,
} from '../../../../common/editor'
import type { ClipAnimation } from '../../../../common/editor/animations'
import { isFullCrop } from '../../../../common/editor/crop'
import { isNeutralGrade } from '../../../../common/editor/looks'
import {
  type KaraokeWordSprite,
  renderKaraokeWordPng,
  renderTextFramePng,
} from '../../../timeline/text/textPictures'
import { drawnSize } from '../document/clipPlace'
import { endOf } from '../document/clipTimes'
import { type EditorDocument, findAsset } from '../document/editorDocument'
import { karaokeWords } from '../document/karaoke'
import { heardClips, type ShownClip, type Span, shownClips } from '../document/shownClips'
import { renderShapeFramePng } from '../preview/drawing/drawShape'

/** What the host makes a file of: all that is seen or heard of a document. */
export async function buildExportClips(
  document: EditorDocument,
  isAudioOnly: boolean,
  isOver: () => boolean,
): Promise<ExportClip[]> {
  // For sound alone nothing counts as shown, and that also keeps the loop below from drawing
  // pictures.
  const shown = isAudioOnly ? [] : shownClips(document)
  const heard = heardClips(document)
  // A film that is both seen and heard is in both lists with the same clip object. The set makes
  // one entry of the two, which then gets a visual and an audio part.
  const media = [...new Set([...shown, ...heard].map(({ clip }) => clip))].flatMap((clip) => {
    const asset = findAsset(document, clip.assetId)
    // This is -1 for a clip that is just heard, and shown[-1] is undefined, so it gets no visual.
    const order = shown.findIndex((one) => one.clip === clip)
    const visual = asset && shown[order] && buildExportVisual(shown[order], asset, order)
    const sound = heard.find((one) => one.clip === clip)
    const audio = sound && buildExportAudio(sound)
    // Clips whose asset is not found or has no file drop out here, as do those left with neither
    // picture nor sound.
    return asset?.filePath && (visual || audio)
      ? buildMediaExportClip(clip, asset, asset.filePath, visual, audio)
      : []
  })
  const overlays: ExportClip[] = []
  for (const [order, one] of shown.entries()) {
    // Asked before each clip, since drawing takes time. What is returned after a stop is
    // incomplete, so the caller has to ask isOver again before using the list.
    if (isOver()) break
    if (!one.clip.text && !one.clip.shape) continue
    // One after the other, since each is drawn on a canvas of 8 MB.
    overlays.push(...(await buildOverlayExportClips(one, order)))
  }
  return [...media, ...overlays]
}

/**
 * A frozen clip shows one moment of its source, so its speed is sent as 1 whatever the clip says.
 */
const buildMediaExportClip = (
  clip: EditorClip,
  { kind }: SavedAsset,
  input_path: string,
  visual: ExportVisual | undefined,
  audio: ExportAudio | undefined,
): ExportClip => ({
  kind,
  input_path,
  in_sec: clip.inSec,
  ...timesOf(clip),
  ...fadesOf(clip),
  speed: clip.freeze ? 1 : clip.speed,
  ...(clip.reverse && { reverse: true }),
  ...(clip.freeze && { freeze: { source_sec: clip.freeze.sourceSec } }),
  ...(visual && { visual }),
  ...(audio && { audio }),
})

const timesOf = ({ startSec, durationSec }: EditorClip) => ({
  start_sec: startSec,
  duration_sec: durationSec,
})

/**
 * A fade cannot outlast its clip: 9 seconds on a clip of 4 become 4. The two are limited
 * separately, so together they may still be longer than the clip.
 */
const fadesOf = ({ fadeInSec, fadeOutSec, durationSec }: EditorClip) => ({
  fade_in_sec: clamp(fadeInSec, 0, durationSec),
  fade_out_sec: clamp(fadeOutSec, 0, durationSec),
})

function buildExportVisual(shown: ShownClip, asset: SavedAsset, z_order: number): ExportVisual {
  const { clip } = shown
  const { transform, crop, color, chroma, motion, fx } = clip
  const { width: draw_w, height: draw_h } = drawnSize(clip, asset)
  return {
    draw_w,
    draw_h,
    z_order,
    ...placeOf(transform),
    ...seenOf(clip.startSec, endOf(clip), shown.spans),
    rotation_deg: transform.rotation,
    opacity: transform.opacity,
    ...(crop && !isFullCrop(crop) && { crop }),
    ...(color && !isNeutralGrade(color) && { color }),
    ...(chroma && { chroma }),
    ...(motion && { motion }),
    ...(fx && { fx }),
    ...buildExportAnimations(clip),
  }
}

/**
 * Clips are placed from the middle of the canvas, the host counts from its corner. On a canvas
 * 1080 wide, x = -40 becomes 500.
 */
const placeOf = ({ x, y }: Pick<ClipTransform, 'x' | 'y'>) => ({
  center_x: DESIGN_CANVAS.width / 2 + x,
  center_y: DESIGN_CANVAS.height / 2 + y,
})

/** When something is seen or heard that would be there from one second to another, if not all that time. */
function partsOf(from: number, to: number, spans: Span[]): ExportSpan[] | undefined {
  // One span that covers the whole time gives undefined, which means without a break. Otherwise
  // the spans are cut to the time asked for: from 0 to 4 with spans 0–1 and 2–9 gives 0–1 and 2–4.
  // No overlap gives an empty list, which is not the same as undefined.
  if (spans.some(({ startSec, endSec }) => startSec <= from && to <= endSec)) return
  return spans
    .map(({ startSec, endSec }) => ({
      start_sec: Math.max(from, startSec),
      end_sec: Math.min(to, endSec),
    }))
    .filter(({ start_sec, end_sec }) => start_sec < end_sec)
}

/**
 * The key is left out when there is no break, so an empty list still reaches the host as a list.
 */
const seenOf = (from: number, to: number, spans: Span[]): Pick<ExportVisual, 'seen'> => {
  const seen = partsOf(from, to, spans)
  return seen ? { seen } : {}
}

const exported = ({ kind, durationSec }: ClipAnimation): ExportAnimation => ({
  kind,
  duration_sec: durationSec,
})

const buildExportAnimations = ({ transition, exit }: EditorClip) => ({
  ...(transition && { transition: exported(transition) }),
  ...(exit && { exit: exported(exit) }),
})

function buildExportAudio({ clip, spans }: ShownClip): ExportAudio {
  const { volume, audioFx } = clip
  const heard = partsOf(clip.startSec, endOf(clip), spans)
  return {
    volume,
    ...(heard && { heard }),
    ...(audioFx?.denoise && { denoise: true }),
    ...(audioFx?.enhance && { enhance: true }),
    ...(audioFx?.duck && { duck: true }),
  }
}

const PICTURE = { kind: 'image', input_path: '', in_sec: 0, speed: 1 } as const

/**
 * Text goes first if a clip should have both. The caller has passed over clips with neither.
 */
const renderOverlayPng = ({ text, shape, transform }: EditorClip) =>
  text ? renderTextFramePng(text, transform) : shape && renderShapeFramePng(shape, transform)

/** A text or a shape, as a picture of the whole frame, and the words that are lit in it. */
async function buildOverlayExportClips(shown: ShownClip, z_order: number): Promise<ExportClip[]> {
  const { clip } = shown
  const { x, y, opacity } = clip.transform
  // The transform went into the drawing, so the picture of the whole frame lies unrotated in the
  // middle. The clip's offset goes along as the pivot, because the middle of the picture is not
  // the middle of what is drawn in it.
  const overlay: ExportClip = {
    ...PICTURE,
    ...timesOf(clip),
    ...fadesOf(clip),
    png_b64: await renderOverlayPng(clip),
    visual: {
      draw_w: DESIGN_CANVAS.width,
      draw_h: DESIGN_CANVAS.height,
      rotation_deg: 0,
      opacity,
      ...placeOf({ x: 0, y: 0 }),
      z_order,
      ...buildExportAnimations(clip),
      ...seenOf(clip.startSec, endOf(clip), shown.spans),
      ...(x !== 0 && { pivot_x: x }),
      ...(y !== 0 && { pivot_y: y }),
    },
  }
  // The words stand before their text in the list, yet have the higher z_order.
  return [...(await buildKaraokeExportClips(shown, z_order)), overlay]
}

/** Words lie above their own text and below all that is above that. */
async function buildKaraokeExportClips(shown: ShownClip, order: number): Promise<ExportClip[]> {
  const { clip, spans } = shown
  const { text, karaoke, transform } = clip
  const words = karaokeWords(clip)
  const clips: ExportClip[] = []
  for (const [at, { index, startSec, endSec }] of words.entries()) {
    // Drawn one after the other, like the overlays. A word without a sprite is passed over, but
    // still counts for the z_order of those after it.
    const sprite = text && karaoke && (await renderKaraokeWordPng(text, index, karaoke.color))
    if (!sprite) continue
    // Word times count from the start of the clip: in a clip that starts at 10, a word from 0.5 to
    // 1 is lit from 10.5 to 11.
    const [from, to] = [clip.startSec + startSec, clip.startSec + endSec]
    clips.push({
      ...PICTURE,
      start_sec: from,
      duration_sec: to - from,
      fade_in_sec: 0,
      fade_out_sec: 0,
      png_b64: sprite.png,
      visual: {
        ...placeKaraokeWord(transform, sprite),
        rotation_deg: transform.rotation,
        opacity: transform.opacity,
        z_order: order + (at + 1) / (words.length + 1),
        ...seenOf(from, to, spans),
      },
    })
  }
  return clips
}

/**
 * Gives the place and size of a word in a text that is scaled and turned. The word's offset from
 * the middle of the text is scaled, then turned around that middle, then added to the text's own
 * position. With scale 2 and rotation 90, a word 100 to the right ends up 200 below the middle.
 */
export function placeKaraokeWord(transform: ClipTransform, sprite: KaraokeWordSprite) {
  const { scale, rotation } = transform
  // Math wants radians, the transform has degrees.
  const [cos, sin] = [Math.cos, Math.sin].map((of) => of((rotation * Math.PI) / 180)) as [
    number,
    number,
  ]
  const [across, down] = [sprite.centerX * scale, sprite.centerY * scale]
  return {
    ...placeOf({
      x: transform.x + across * cos - down * sin,
      y: transform.y + across * sin + down * cos,
    }),
    draw_w: sprite.width * scale,
    draw_h: sprite.height * scale,
  }
}
