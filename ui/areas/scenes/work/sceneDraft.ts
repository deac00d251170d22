/*
 * Checks a stored scene draft and fills its gaps, so that one unreadable field costs that field's
 * value and not the draft. Both versions pass through the same shape.
 */
import { z } from 'zod'
import { flag, listOf, maybe, number, record, settings, text } from '../../../../common/checks'
import type { SceneCut } from '../../../../common/scenes'
import {
  DEFAULT_SCENE_EDITS,
  DEFAULT_SCENE_SETTINGS,
  EXPORT_FORMATS,
  type SceneEdits,
} from '../../../../common/scenes/edits'
import { latestExport } from '../../../project/exportWorkflow/latestExport'
import { storedName } from '../../../project/storedFiles'
import type { SceneVideo } from './sceneVideo'

/**
 * A name that can't be used becomes empty, which withNames later takes as the sign to find a new
 * one. Stored edits are laid over the defaults, so an edit missing from an older draft gets its
 * default.
 */
const storedVideo = z
  .object({
    path: text,
    baseName: storedName.catch(''),
    cuts: z.array(record<SceneCut>()).nullable().catch(null),
    edits: record<Partial<SceneEdits>>(),
    durationSecs: maybe(number),
    width: maybe(number),
    height: maybe(number),
    exported: maybe(latestExport),
  })
  .transform(
    (video): SceneVideo => ({ ...video, edits: { ...DEFAULT_SCENE_EDITS, ...video.edits } }),
  )

/** The videos of a project with their cuts and edits, as they are kept with it. */
export const sceneDraft = z.object({
  version: z.literal([1, 2]),
  videos: listOf(storedVideo),
  settings: settings({ format: z.enum(EXPORT_FORMATS).catch(DEFAULT_SCENE_SETTINGS.format) }),
  threshold: number.catch(0.5),
  softChanges: flag.catch(false),
})

export const EMPTY_DRAFT = sceneDraft.parse({ version: 1, videos: [] })
