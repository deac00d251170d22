/*
 * Checks a project's stored titles and brings them into the shape the program works with. The
 * version, each video's id, path and content have no fallback, while lesser fields that fail are
 * replaced by a default.
 */
import { z } from 'zod'
import { flag, list, listOf, maybe, number, text, textOrNull } from '../../../common/checks'
import { EXPORT_FORMATS } from '../../../common/sceneEdits'
import { baseName } from '../../kit/format'
import type { TitleBatch } from './titleBatch'
import { titleTemplates } from './titleTemplates'
import type { TitleVideo } from './titleVideo'

const content = z.record(text, text)
/**
 * A stash that does not pass becomes {} as a whole, and the video itself is kept.
 */
const stashed = maybe(z.object({ content, edited: flag }))

/**
 * The file's name is derived from the path on reading, so the two cannot disagree.
 */
const storedVideo = z
  .object({
    id: text,
    path: text,
    content,
    contentEdited: flag.catch(false),
    stash: z.object({ 'tiktok-torn': stashed, freeform: stashed }).catch({}),
    durationSec: number.nullable().catch(null),
    texts: list<object>().catch([]),
  })
  .transform((video): TitleVideo => ({ ...video, fileName: baseName(video.path) }))

/** The designs of each template, completed where they are of an older version. */
const designs = z
  .object({ 'tiktok-torn': z.unknown(), freeform: z.unknown() })
  .catch({ 'tiktok-torn': null, freeform: null })
  .transform((stored): TitleBatch['designs'] => ({
    'tiktok-torn': titleTemplates['tiktok-torn'].mergeConfig(stored['tiktok-torn']),
    freeform: titleTemplates.freeform.mergeConfig(stored.freeform),
  }))

/** The videos of a project with their titles, as they are kept with it. */
export const titleDraft = z.object({
  version: z.literal(1),
  templateId: z.enum(['tiktok-torn', 'freeform']).catch('freeform'),
  designs,
  videos: listOf(storedVideo),
  selectedId: textOrNull,
  format: z.enum(EXPORT_FORMATS).catch('mp4'),
})

/**
 * Parsed like a stored draft to get the same defaults: 'freeform', 'mp4', and designs merged from
 * null. It runs on import, where a failing parse would throw.
 */
export const EMPTY_DRAFT = titleDraft.parse({ version: 1, videos: [] })
