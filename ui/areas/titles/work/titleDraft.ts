/*
 * Checks what is stored of a project's titles and turns it into the shape that the rest of the
 * program works with. Clips, videos and designs each have a schema that checks them and completes
 * them by a transform, and `titleDraft` joins these into one. Many fields fall back to a usual
 * value when theirs is damaged, but another version than 1 or 2 fails the whole draft. An empty
 * project goes through the same schema, so it has the same shape as a stored one.
 */
import { z } from 'zod'
import { flag, listOf, maybe, number, recordOf, text, textOrNull } from '../../../../common/checks'
import { EXPORT_FORMATS } from '../../../../common/scenes/edits'
import { forEachTemplate, TEMPLATE_IDS } from '../../../../common/titles'
import type { FreeformConfig } from '../../../../common/titles/freeformConfig'
import { baseName } from '../../../kit/format'
import { latestExport } from '../../../project/exportWorkflow/latestExport'
import { captionClipsFromSegments } from '../clips/captions'
import { sortTextClips, TEXT_LANES, type TextClip } from '../clips/textClip'
import { DEFAULT_CAPTION_LOOK, DEFAULT_TEXT_LOOK, normalizeTextLook } from '../clips/textLook'
import { presetOf } from '../design/presets'
import { mergeDesign, type Title } from './titleTemplates'
import type { TitleVideo } from './titleVideo'

const content = z.record(text, text)
const stashed = maybe(z.object({ content, edited: flag }))

const timed = { text, startSec: number, endSec: number }

const storedClip = z
  .object({
    ...timed,
    id: text,
    lane: z.enum(TEXT_LANES).catch('text'),
    look: z.unknown().optional(),
  })
  .refine(({ startSec, endSec }) => startSec < endSec)
  .transform((clip): TextClip => {
    // An unknown lane has become `text` by now, so a clip of one is completed with the usual look
    // of texts.
    const usual = clip.lane === 'caption' ? DEFAULT_CAPTION_LOOK : DEFAULT_TEXT_LOOK
    const look = normalizeTextLook(clip.look, usual)
    return { ...clip, startSec: Math.max(0, clip.startSec), look }
  })

const storedVideo = z
  .object({
    id: text,
    path: text,
    content,
    contentEdited: flag.catch(false),
    stash: z.object(forEachTemplate(() => stashed)).catch({}),
    durationSec: number.nullable().catch(null),
    texts: maybe(listOf(storedClip)),
    /** What earlier versions have heard in the video. */
    subtitles: listOf(z.object(timed)).catch([]),
    captionStage: z.enum(['idle', 'empty']).catch('idle'),
    exported: maybe(latestExport),
  })
  .transform(({ subtitles, ...video }): TitleVideo => {
    // Subtitles count only where `texts` is null or undefined. An empty list of clips stays empty,
    // so captions that the user has removed don't come back from them.
    const heard = captionClipsFromSegments(subtitles, video.durationSec, DEFAULT_CAPTION_LOOK)
    const texts = sortTextClips(video.texts ?? heard)
    return { ...video, texts, fileName: baseName(video.path) }
  })

/** The designs of each template, completed where they are of an older version. */
const designs = z
  .record(text, z.unknown())
  .catch({})
  .transform((stored) => forEachTemplate((id) => mergeDesign(id, stored[id])))

const title = z.object({ templateId: z.enum(TEMPLATE_IDS), config: z.unknown() }).transform(
  ({ templateId, config }): Title => ({
    templateId,
    config: mergeDesign(templateId, config),
  }),
)

const captionLook = z
  .unknown()
  .default(null)
  .transform((stored) => normalizeTextLook(stored))

/** The videos of a project with their titles, as they are kept with it. */
export const titleDraft = z
  .object({
    version: z.literal([1, 2]),
    templateId: z.enum(TEMPLATE_IDS).catch('freeform'),
    designs,
    tiles: z.object(forEachTemplate(() => maybe(text))).catch({}),
    changed: recordOf(title).catch({}),
    saved: recordOf(z.intersection(title, z.object({ name: text, captionLook }))).catch({}),
    videos: listOf(storedVideo),
    selectedId: textOrNull,
    format: z.enum(EXPORT_FORMATS).catch('mp4'),
    captionLook,
  })
  .transform(({ tiles, ...draft }) => {
    // In earlier versions, only the layers of the free design told where it was from.
    const tile = presetOf(draft.designs.freeform as FreeformConfig)?.id
    // A stored tile comes first. Without one, the free design takes the preset that it is
    // recognised as, and the others take their own id: a free design made from `torn` gets `torn`,
    // while `custom` gets `custom`.
    return {
      ...draft,
      tiles: forEachTemplate((id) => tiles[id] ?? ((id === 'freeform' && tile) || id)),
    }
  })

/**
 * Parsed as soon as the module is loaded. A new field in `titleDraft` has to do without a value
 * here, or the import itself throws.
 */
export const EMPTY_DRAFT = titleDraft.parse({ version: 1, videos: [] })

const { templateId, designs: untouched, tiles, changed, saved } = EMPTY_DRAFT
/** Of a project without titles. */
export const UNTOUCHED_DESIGNS = { templateId, designs: untouched, tiles, changed, saved }
