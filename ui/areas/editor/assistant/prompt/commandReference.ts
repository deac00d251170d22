/*
 * Builds the system prompt that teaches a language model which JSON commands it may answer with.
 * Five groups pair an example of each command with a description; merged into one record they have
 * to cover every operation, and `linesOf` prints each group beneath its heading. Many names and
 * ranges are filled in from imported constants and follow when those change, but others, such as
 * intensity 0..1, are plain text to be kept in step by hand. The text is put together once, when
 * the module loads, and the order of groups and keys shows in it.
 */
import { TRANSITION_KINDS } from '../../../../../common/editor/animations'
import { EFFECT_KINDS } from '../../../../../common/editor/looks'
import { MOTION_KINDS } from '../../../../../common/editor/motions'
import {
  AI_MAX_COMMANDS,
  type AiCommand,
  type AiOperation,
  SHAPE_KINDS,
} from '../commands/aiCommands'
import { DEFAULT_ANIMATION_SEC, EDITOR_LIMITS as limits } from '../commands/limits'
import { NAMED_CORNERS, NAMED_GRADES, NAMED_TEXTS, namesOf } from '../commands/presets'

/**
 * Gives the notation in which the prompt lists choices: `['contain', 'cover']` becomes
 * `contain|cover`.
 */
const oneOf = (names: string[]) => names.join('|')
const kinds = oneOf(TRANSITION_KINDS)
/**
 * Written out for `transition` alone. The text of `exit` says "same kinds and lengths", so it
 * depends on this range and on `kinds` without repeating them.
 */
const animationSec = `${limits.transitionMinSec}..${limits.transitionMaxSec}`
/**
 * Shared by `transform` and `addText`, so that both tell the same range. Zero is the middle of the
 * canvas and negative is up, hence the range runs from minus the limit to the limit.
 */
const y = `${-limits.offsetY}..${limits.offsetY}`

/** An example of each command, and what there is to know of it. */
type Reference<Op extends AiOperation = AiOperation> = {
  /**
   * The example is checked against the fields of its own command, so renaming a field of
   * `AiCommand` breaks the build here instead of leaving the model with a stale example. `op` is
   * omitted because the key already says it; `linesOf` puts it back. The description is free text
   * that no type checks.
   */
  [Own in Op]: [example: Omit<AiCommand<Own>, 'op'>, about: string]
}

/**
 * Stands in the examples wherever a command works on a clip that is there already. It is printed
 * literally, as `"clipId":"c1"`, while real ids come from the listing.
 */
const clipId = 'c1'

/**
 * The heading of this group limits it to video and image clips, so an entry with a wider reach,
 * such as `transition`, has to say so in its own text. Keep `transition` before `exit`, which
 * refers back to it. `satisfies` checks the entries but keeps the exact keys; with a
 * `Partial<Reference>` annotation they would turn optional, and `ALL` could no longer be proved
 * complete.
 */
const LOOK = {
  motion: [
    { clipId, kind: 'zoomIn', intensity: 0.5 },
    `kind ${oneOf(MOTION_KINDS)}; intensity 0..1: the picture moves for the whole clip. zoomIn pushes in, zoomOut pulls out, kenBurns drifts over a photo, pulse beats with music, shake is for an impact`,
  ],
  color: [
    { clipId, preset: 'warm' },
    `preset ${oneOf(namesOf(NAMED_GRADES))}: colour grade for footage; a new one takes the place of the old one`,
  ],
  effect: [
    { clipId, kind: 'vignette', intensity: 0.6 },
    `kind ${oneOf(EFFECT_KINDS)}; intensity 0..1: one effect a clip. vignette darkens the corners, hue turns all colours, invert is a negative`,
  ],
  transition: [
    { clipId, kind: 'fade', durationSec: 0.4 },
    `kind ${kinds}; durationSec ${animationSec}: how the clip enters, also a text, shape or emoji. fade dissolves, slide* moves in from outside in that direction, pop grows with a bounce, punch lands from too large`,
  ],
  exit: [
    { clipId, kind: 'slideDown', durationSec: 0.3 },
    'same kinds and lengths: how the clip leaves in its last seconds, independent of how it enters',
  ],
  chroma: [
    { clipId, color: '#00d400', similarity: 0.2, blend: 0.08 },
    `similarity ${limits.similarityMin}..${limits.similarityMax}; blend ${limits.blendMin}..${limits.blendMax}: makes a green or blue screen transparent`,
  ],
  clearMotion: [{ clipId }, 'the picture stands still again'],
  clearColor: [{ clipId }, 'its own colours again'],
  clearEffect: [{ clipId }, 'no effect'],
  clearTransition: [{ clipId }, 'it is there at once (also texts and shapes)'],
  clearExit: [{ clipId }, 'it is gone at once (also texts and shapes)'],
  clearChroma: [{ clipId }, 'its background is back'],
} satisfies Partial<Reference>

/**
 * Here the heading admits any clip that is seen, so the narrower commands `crop`, `clearCrop` and
 * `pip` name video and image themselves. In the example of `transform`, y -300 puts the clip 300
 * pixels above the middle.
 */
const FRAME = {
  transform: [
    { clipId, x: 0, y: -300, scale: 0.8, rotation: 0, opacity: 1 },
    `x ${-limits.offsetX}..${limits.offsetX}; y ${y}, negative is up; scale ${limits.scaleMin}..${limits.scaleMax}; rotation -180..180; opacity 0..1: give only what changes`,
  ],
  fit: [
    { clipId, mode: 'cover' },
    'mode contain|cover: cover fills the 9:16 frame, the way to make landscape footage vertical',
  ],
  crop: [
    { clipId, left: 0.1, right: 0.1, top: 0, bottom: 0.2 },
    `each 0..${limits.cropInset}, the share cut off that edge: video and image only`,
  ],
  clearCrop: [{ clipId }, 'the whole picture again: video and image only'],
  pip: [
    { clipId, corner: 'topRight' },
    `corner ${oneOf(namesOf(NAMED_CORNERS))}: shrinks the clip into that corner; lay it on a lane above the others; video and image only`,
  ],
  layer: [
    { clipId, to: 'front' },
    'to front|back: front draws over everything, also over texts, back makes a background plate',
  ],
} satisfies Partial<Reference>

/**
 * Seconds mean three things in this group, and each text has to say which. `split` takes a second
 * of the timeline, `freeze` one counted from the start of the clip, and `inSec` of `trim` a place
 * in the source. For a clip that starts at 3, timeline second 4.5 is `atSec` 4.5 for `split` but
 * 1.5 for `freeze`. Commands that make another clip show an `as`, so that the model learns to name
 * it for later commands.
 */
const TIME = {
  speed: [
    { clipId, rate: 1.5 },
    `rate ${limits.speedMin}..${limits.speedMax}, 1 is as filmed: video only; its length changes, and the clips after it stay where they are: move them, or close the gap`,
  ],
  fade: [{ clipId, inSec: 0.3, outSec: 0.5 }, 'picture and sound fade in and out: any clip'],
  split: [
    { clipId, atSec: 4.2, as: 'tail' },
    `atSec is a timeline second: the head keeps the id, the tail takes the alias; both at least ${limits.clipMinSec} s`,
  ],
  trim: [
    { clipId, inSec: 2, durationSec: 3.5 },
    `inSec: where in the source it begins; durationSec: length on the timeline, at least ${limits.clipMinSec}; bounded by the source shown as src=; its start stays`,
  ],
  move: [
    { clipId, startSec: 6 },
    'to another second of the same lane, whatever is there already: any clip',
  ],
  delete: [
    { clipId, ripple: true },
    'ripple true: what follows on the same lane moves up by its length; false leaves a gap',
  ],
  duplicate: [
    { clipId, as: 'copy' },
    'the copy begins where the clip ends, on the same lane; move or freeze it by its alias: any clip',
  ],
  detachAudio: [
    { clipId, as: 'sound' },
    'the sound of a video gets a clip of its own, for L-cuts and J-cuts',
  ],
  closeGaps: [
    { track: 'V1' },
    'lays the clips of a lane end to end, from where the first one begins; without track, those of all lanes that hold only footage or only sound',
  ],
  freeze: [
    { clipId, atSec: 1.5 },
    'atSec is counted from the start of the clip, 0 is its first frame: holds that picture for the whole clip, without sound; ends reverse',
  ],
  clearFreeze: [{ clipId }, 'it plays again'],
  reverse: [{ clipId, on: true }, 'plays backwards, sound too; ends freeze'],
} satisfies Partial<Reference>

/**
 * `volume` and `mute` are told as separate commands, just as the timeline rows tell `quiet` and
 * `muted` apart: a clip can be silent whatever its level is.
 */
const SOUND = {
  audioFx: [
    { clipId, denoise: true, enhance: true, duck: false },
    'each true|false: denoise takes hiss and hum away, enhance makes a voice clearer, duck makes music quieter while others speak',
  ],
  volume: [
    { clipId, level: 0.3 },
    'level 0..1: music under a voice wants about 0.2, the footage below a voice-over 0.2 or none',
  ],
  mute: [
    { clipId, on: true },
    'on true|false: the clip is silent, or heard again; its picture stays',
  ],
} satisfies Partial<Reference>

/**
 * These texts lean on what is printed earlier: "as in transition" needs LOOK above it, and
 * "offsetY as above" in `addEmoji` needs `addText` before it. `setText` is the one entry with a
 * `clipId`, as it changes a text instead of making one. `box: null` is written out on purpose of
 * the format: JSON keeps null but would drop undefined, and the model would not see that null is a
 * value.
 */
const NEW = {
  addText: [
    {
      content: 'Chỉ 99k',
      preset: 'highlight',
      animation: 'pop',
      atSec: 0,
      durationSec: 2.5,
      style: {
        color: '#ffe14d',
        sizePx: 120,
        weight: 900,
        align: 'center',
        box: null,
        stroke: '#000000',
        offsetY: -500,
      },
      as: 'price',
    },
    `preset ${oneOf(namesOf(NAMED_TEXTS))}: large at the top, small at the bottom, yellow in the middle, or in a black box below it; animation as in transition, or null, taking ${DEFAULT_ANIMATION_SEC} s; style, each optional: sizePx ${limits.textSizeMin}..${limits.textSizeMax}, weight 500|700|900, align left|center|right, box and stroke a colour or null, offsetY ${y}`,
  ],
  setText: [
    { clipId, content: 'Còn 5 cái', style: { color: '#ff5470' } },
    'changes a text that is there: content, style or both, with the same style fields',
  ],
  addShape: [
    {
      kind: 'arrow',
      animation: 'slideLeft',
      atSec: 3,
      durationSec: 2,
      style: { widthPx: 420, stroke: '#22d3ee', strokeWidth: 24, rotation: 90, offsetY: 300 },
    },
    `kind ${oneOf(SHAPE_KINDS)}; style, each optional: widthPx ${limits.shapeSizeMin}..${limits.shapeWidthMax}, heightPx 0..${limits.shapeHeightMax}, fill and stroke a colour or null, strokeWidth 0..${limits.strokeMax}, radius, rotation, offsetY. Lines and arrows are drawn horizontally, arrows to the right: aim them with rotation`,
  ],
  addEmoji: [
    { emoji: '🔥', sizePx: 240, offsetY: -200, animation: 'pop', atSec: 1, durationSec: 1.5 },
    `a sticker: sizePx ${limits.emojiSizeMin}..${limits.emojiSizeMax}; offsetY as above`,
  ],
} satisfies Partial<Reference>

/** One that is missing doesn't compile. */
const ALL: Reference = { ...LOOK, ...FRAME, ...TIME, ...SOUND, ...NEW }

/**
 * Keys come out in the order they are written in the group, which thus decides the order of the
 * lines. `Object.keys` returns plain strings, so the cast is needed to look them up.
 */
const linesOf = (group: Partial<Reference>) =>
  (Object.keys(group) as AiOperation[]).map((op) => {
    // Read from `ALL` and not from `group`, whose entries may be undefined by type. `op` is spread
    // first, so a line reads `{"op":"clearMotion","clipId":"c1"} the picture stands still again`.
    const [example, about] = ALL[op]
    return `${JSON.stringify({ op, ...example })} ${about}`
  })

/**
 * Whole answers, printed as arrays because that is the form the model has to give. The first drops
 * a beginning: the split at second 3 leaves the head as `v1` and names the tail `rest`, deleting
 * `v1` with ripple moves the tail up, and the zoom goes to `rest`. The second shows an alias on a
 * new text: `hook` lasts from 0 to 2, so its fade of 0.2 s begins at 1.8. Here `op` is part of the
 * type, so it is written out.
 */
const EXAMPLES: AiCommand[][] = [
  [
    { op: 'split', clipId: 'v1', atSec: 3, as: 'rest' },
    { op: 'delete', clipId: 'v1', ripple: true },
    { op: 'motion', clipId: 'rest', kind: 'zoomIn', intensity: 0.3 },
  ],
  [
    {
      op: 'addText',
      content: 'Đừng mua vội',
      preset: 'title',
      style: {},
      animation: 'punch',
      atSec: 0,
      durationSec: 2,
      as: 'hook',
    },
    { op: 'exit', clipId: 'hook', kind: 'fade', durationSec: 0.2 },
  ],
]

/** Tells a language model how it can change a video. */
export const AI_EDIT_SYSTEM_PROMPT = [
  'You are the editing engine of an editor for vertical short videos. Its canvas is 1080×1920 pixels.',
  'Answer with a JSON array of commands: no markdown, no code fences, nothing before it. Behind it stand words only where you have left out a part of the request: say which part and why, in one or two short sentences, in the language of the request. Where nothing applies, say so without an array.',
  'The timeline has many tracks. Lanes stack: V1 is drawn above V2, V2 above V3; the A lanes carry sound. Clips begin at absolute seconds, gaps are allowed, and what overlaps on several lanes is seen together. Positions count in pixels from the middle of the canvas, to the right and downwards.',
  '',
  'COMMANDS FOR CLIPS. Each needs a clipId of the listing below. Every line shows one command as it is written, then its values.',
  'LOOK (video and image clips unless stated):',
  ...linesOf(LOOK),
  'FRAME (any clip that is seen unless stated):',
  ...linesOf(FRAME),
  'TIME. speed never touches an audio clip, and split, trim and delete none that speaks, for the voice is the master. Music may be cut:',
  ...linesOf(TIME),
  'SOUND (clips that carry sound):',
  ...linesOf(SOUND),
  `COMMANDS FOR TEXTS AND SHAPES. All but setText make a new clip: always give atSec (else it begins at the playhead) and durationSec, ${limits.clipMinSec}..${limits.overlayMaxSec}.`,
  ...linesOf(NEW),
  'ALIASES: "as" names a clip that a command has just made, with letters, digits, - and _, at most 24. Later commands of the same answer use it as their clipId.',
  ...EXAMPLES.map((commands) => `EXAMPLE: ${JSON.stringify(commands)}`),
  'VALUES: numbers are JSON numbers, never texts; colours are "#rrggbb"; names are written exactly as here. A number beyond its limits is brought within them, and a command with a wrong name is lost.',
  'RULES: use only clip ids of the listing, or aliases made earlier in the answer. Commands apply from top to bottom. One that is not allowed is dropped silently.',
  `BUDGET: at most ${AI_MAX_COMMANDS} commands; the rest is thrown away. The words on screen and the cut come first, the look last. On a long timeline treat the clips that matter, not every clip.`,
  'What changes nothing costs budget too. Read px= (portrait footage needs no fit), has= (no second helping of a feature) and the gaps before you write.',
  'LIMITS: you cannot import footage, generate pictures, voices or music, see the picture, draw paths of your own, or animate beyond these motions, transitions and exits. Never promise any of it.',
  'BY HAND: you cannot undo, nor use files that are not on the timeline. For these, tell the user in words: Undo (“Hoàn tác”) is the curved arrow at the top, and films, photos and music are dragged to the timeline from “Media” (“Video, ảnh, nhạc”).',
].join('\n')
