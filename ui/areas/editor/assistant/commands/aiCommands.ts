/*
 * Turns whatever a language model wrote into a list of commands that the editor can follow. Each
 * operation has a zod form in one table, built from shared checks for numbers, texts and colours,
 * and the types of the commands are inferred from that same table. A raw element is matched to a
 * form by its `op`, parsed, and freed of keys without a value. Numbers out of range are clamped,
 * unfit optional fields are dropped or replaced by a fallback, and an unfit required field costs
 * the whole command.
 */
import { z } from 'zod'
import { clamp } from '../../../../../common/arithmetic'
import { maybe } from '../../../../../common/checks'
import { isObject } from '../../../../../common/configValues'
import { LONGEST_CLIP_TEXT, type ShapeSpec } from '../../../../../common/editor'
import { TRANSITION_KINDS } from '../../../../../common/editor/animations'
import { DEFAULT_CHROMA_KEY } from '../../../../../common/editor/chroma'
import { EFFECT_KINDS, firstIntensity } from '../../../../../common/editor/looks'
import { MOTION_KINDS } from '../../../../../common/editor/motions'
import { SHAPE_PRESETS } from '../../presets/shapes'
import { DEFAULT_ANIMATION_SEC, EDITOR_LIMITS } from './limits'
import { NAMED_CORNERS, NAMED_GRADES, NAMED_TEXTS, namesOf } from './presets'

// What a language model may write, and what becomes of values that it has no right to.

export const SHAPE_KINDS: ShapeSpec['kind'][] = SHAPE_PRESETS.map(({ kind }) => kind)

/** A number that is too large or too small is brought within its limits; a text is no number. */
const within = (min: number, max: number) => z.number().transform((given) => clamp(given, min, max))

const limits = EDITOR_LIMITS
const share = within(0, 1)
const offsetX = maybe(within(-limits.offsetX, limits.offsetX))
const offsetY = maybe(within(-limits.offsetY, limits.offsetY))
/**
 * Clamped, not wrapped around: 270 becomes 180, not -90.
 */
const rotation = maybe(within(-180, 180))
const second = within(0, limits.timelineMaxSec)
const inset = maybe(within(0, limits.cropInset))
/**
 * Trimming comes before the length check, so a text of blanks alone counts as empty and fails; a
 * text that is too long is cut, not refused.
 */
const words = z
  .string()
  .trim()
  .min(1)
  .transform((all) => all.slice(0, LONGEST_CLIP_TEXT))
const colour = z.string().regex(/^#[\da-f]{6}$/i)
/** Null takes it away. */
const colourOrNone = maybe(colour.nullable())
const flag = z.boolean().catch(false)
/**
 * Missing means true, but an unfit value such as 'yes' means false, since the default only steps
 * in for undefined.
 */
const flagOrOn = z.boolean().default(true).catch(false)

/** Later commands of the same answer call the new clip by this name. */
const as = maybe(z.string().regex(/^[\w-]{1,24}$/))

/**
 * A missing style, or one that is no object, becomes empty. One unfit field is dropped by itself
 * and leaves the others standing.
 */
const textStyle = z
  .object({
    color: maybe(colour),
    sizePx: maybe(within(limits.textSizeMin, limits.textSizeMax)),
    weight: maybe(z.literal([500, 700, 900])),
    align: maybe(z.enum(['left', 'center', 'right'])),
    box: colourOrNone,
    stroke: colourOrNone,
    offsetY,
  })
  .catch({})

const shapeStyle = z
  .object({
    widthPx: maybe(within(limits.shapeSizeMin, limits.shapeWidthMax)),
    heightPx: maybe(within(0, limits.shapeHeightMax)),
    fill: colourOrNone,
    stroke: colourOrNone,
    strokeWidth: maybe(within(0, limits.strokeMax)),
    radius: maybe(within(0, limits.shapeWidthMax)),
    rotation,
    offsetY,
  })
  .catch({})

/**
 * Null counts as a value here, so a command that only takes a colour away isn't mistaken for an
 * empty one.
 */
const hasAny = (fields: object) => Object.values(fields).some((value) => value !== undefined)

const onClip = <Fields extends z.ZodRawShape>(fields: Fields) =>
  z.object({ clipId: words, ...fields })

/**
 * An unknown or missing animation becomes null, whereas an unfit alias or time is just left out.
 */
const overlay = <Fields extends z.ZodRawShape>(fields: Fields) =>
  z.object({
    ...fields,
    animation: z.enum(TRANSITION_KINDS).nullable().catch(null),
    as,
    atSec: maybe(second),
    durationSec: maybe(within(limits.clipMinSec, limits.overlayMaxSec)),
  })

/**
 * An unknown kind refuses the command, while a length that is no number falls back to the default;
 * 7 seconds become 2.
 */
const animation = onClip({
  kind: z.enum(TRANSITION_KINDS),
  durationSec: within(limits.transitionMinSec, limits.transitionMaxSec).catch(
    DEFAULT_ANIMATION_SEC,
  ),
})
const cleared = onClip({})

/**
 * A plain field is required and refuses the command if it is unfit; `maybe` leaves the field out,
 * and `catch` puts a fallback in its place. A refinement refuses a command that has nothing left
 * to change, such as a transform without a usable field.
 */
const FORMS = {
  motion: onClip({ kind: z.enum(MOTION_KINDS), intensity: share.catch(0.5) }),
  color: onClip({ preset: z.enum(namesOf(NAMED_GRADES)) }),
  effect: onClip({ kind: z.enum(EFFECT_KINDS), intensity: maybe(share) }).transform((effect) => ({
    ...effect,
    intensity: effect.intensity ?? firstIntensity(effect.kind),
  })),
  transition: animation,
  exit: animation,
  chroma: onClip({
    color: colour,
    similarity: within(limits.similarityMin, limits.similarityMax).catch(
      DEFAULT_CHROMA_KEY.similarity,
    ),
    blend: within(limits.blendMin, limits.blendMax).catch(DEFAULT_CHROMA_KEY.blend),
  }),
  clearMotion: cleared,
  clearColor: cleared,
  clearEffect: cleared,
  clearTransition: cleared,
  clearExit: cleared,
  clearChroma: cleared,

  transform: onClip({
    x: offsetX,
    y: offsetY,
    scale: maybe(within(limits.scaleMin, limits.scaleMax)),
    rotation,
    opacity: maybe(share),
  }).refine(({ clipId, ...fields }) => hasAny(fields)),
  fit: onClip({ mode: z.enum(['contain', 'cover']) }),
  crop: onClip({ left: inset, right: inset, top: inset, bottom: inset }).refine(
    ({ clipId, ...insets }) => hasAny(insets),
  ),
  clearCrop: cleared,
  pip: onClip({ corner: z.enum(namesOf(NAMED_CORNERS)) }),
  layer: onClip({ to: z.enum(['front', 'back']) }),

  speed: onClip({ rate: within(limits.speedMin, limits.speedMax).catch(1) }),
  fade: onClip({
    inSec: within(0, Number.POSITIVE_INFINITY).catch(0),
    outSec: within(0, Number.POSITIVE_INFINITY).catch(0),
  }),
  split: onClip({ atSec: second, as }),
  trim: onClip({
    inSec: maybe(second),
    durationSec: maybe(within(limits.clipMinSec, limits.timelineMaxSec)),
  }).refine(({ inSec, durationSec }) => hasAny({ inSec, durationSec })),
  move: onClip({ startSec: second }),
  delete: onClip({ ripple: flag }),
  duplicate: onClip({ as }),
  detachAudio: onClip({ as }),
  closeGaps: z.object({ track: maybe(words) }),
  freeze: onClip({ atSec: second.catch(0) }),
  clearFreeze: cleared,
  reverse: onClip({ on: flagOrOn }),

  audioFx: onClip({ denoise: flag, enhance: flag, duck: flag }),
  volume: onClip({ level: share.catch(1) }),
  mute: onClip({ on: flagOrOn }),

  addText: overlay({
    content: words,
    preset: z.enum(namesOf(NAMED_TEXTS)).catch('caption'),
    style: textStyle,
  }),
  setText: onClip({ content: maybe(words), style: textStyle }).refine(
    ({ content, style }) => content !== undefined || hasAny(style),
  ),
  addShape: overlay({ kind: z.enum(SHAPE_KINDS), style: shapeStyle }),
  addEmoji: overlay({
    emoji: words,
    sizePx: maybe(within(limits.emojiSizeMin, limits.emojiSizeMax)),
    offsetY,
  }),
}

export type AiOperation = keyof typeof FORMS

/** One change that the assistant asks for, once it is checked. */
export type AiCommand<Operation extends AiOperation = AiOperation> = {
  /**
   * One object type per operation, joined to a union by the lookup below, so that checking `op`
   * narrows the other fields.
   */
  [Op in Operation]: { op: Op } & z.infer<(typeof FORMS)[Op]>
}[Operation]

export const AI_OPERATIONS = namesOf(FORMS)

export const AI_MAX_COMMANDS = 200

function sanitizeAiCommand(element: unknown): AiCommand[] {
  // The op is looked for among the known names and not used as a key by itself, so 'constructor'
  // finds no form although plain objects inherit that property.
  const op = AI_OPERATIONS.find((name) => isObject(element) && element.op === name)
  // The forms don't name `op`, so parsing strips it along with unknown keys; it is put back below.
  const { success, data } = op ? FORMS[op].safeParse(element) : { success: false }
  // Fields without a value would take the place of what is there.
  return success ? [JSON.parse(JSON.stringify({ op, ...data }))] : []
}

/** What can't be used is left out. */
export const sanitizeAiCommands = (given: unknown): AiCommand[] =>
  Array.isArray(given) ? given.flatMap(sanitizeAiCommand).slice(0, AI_MAX_COMMANDS) : []
