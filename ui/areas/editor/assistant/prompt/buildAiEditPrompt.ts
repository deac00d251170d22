/*
 * Puts together the text from which a language model plans its edits. Fixed instructions and the
 * playbook come first, then blocks on the timeline, the selection, the length, the narration and
 * the earlier requests, and the request closes it. The document is turned into rows once, and both
 * the listing and the length block work from them. Blank lines part the blocks, and what people
 * have said or typed before goes in as JSON, so that it can't pass for a block.
 */
import {
  type AiTimelineRow,
  formatAiTimelineRow,
  formatPromptNumber,
  REQUEST_MARK,
} from '../../../../../common/editor/aiTimeline'
import { timelineEndSec } from '../../document/clipTimes'
import type { EditorDocument } from '../../document/editorDocument'
import type { AppliedCommand } from '../commands/applyAiCommands'
import type { Narration } from '../hearing/buildNarration'
import { AI_EDIT_SYSTEM_PROMPT } from './commandReference'
import AI_EDITING_PLAYBOOK from './playbook.md?raw'
import { aiTimelineRows, LONGEST_TEXT_TOLD } from './timelineRows'

const seconds = formatPromptNumber

/** A request of before, and what came of it. */
export interface EarlierRequest {
  request: string
  /**
   * Either commands that were carried out, perhaps with words, or text alone. Which key is there
   * tells them apart.
   */
  answer: { applied: AppliedCommand[]; words?: string } | { text: string }
}

/**
 * The narration has to belong to this document, since its clip ids are looked up among the rows.
 * Its times and the playhead are seconds of the timeline.
 */
export interface AiEditRequest {
  request: string
  document: EditorDocument
  playheadSec: number
  narration: Narration
  /** From the first to the last. */
  earlier: EarlierRequest[]
}

/** All that a language model gets to know of a video, and last what the user wants. */
export function buildAiEditPrompt(asked: AiEditRequest): string {
  const { request, document, narration, earlier } = asked
  const rows = aiTimelineRows(document)
  return [
    AI_EDIT_SYSTEM_PROMPT,
    AI_EDITING_PLAYBOOK.trim(),
    buildTimelineBlock(rows),
    buildPointedBlock(asked),
    buildLengthBlock(rows, narration),
    buildNarrationBlock(narration),
    ...(earlier.length > 0 ? [buildEarlierBlock(earlier)] : []),
    REQUEST_MARK + request.trim(),
  ].join('\n\n')
}

/**
 * The lines above the rows explain the fields that formatAiTimelineRow writes, and have to change
 * along with them.
 */
const buildTimelineBlock = (rows: AiTimelineRow[]) =>
  rows.length === 0
    ? 'CURRENT TIMELINE: (empty)'
    : [
        'CURRENT TIMELINE. Times are seconds. V1 is the top visual lane and drawn above V2; A1 is the first audio lane.',
        'src=in-out/length is what is played of the source, px=WxH the real size of the source in pixels; has= lists what is already applied to the clip, scale= and volume= are told where they are not 1.',
        'Of a text, color=, sizePx= and y= are how it looks and stands now, and text= is all of it where label= has only its beginning.',
        ...rows.map(formatAiTimelineRow),
      ].join('\n')

/** What the user points at while they write. */
const buildPointedBlock = ({ document, playheadSec }: AiEditRequest) =>
  [
    document.selectedClipIds.length > 0
      ? `SELECTED: ${document.selectedClipIds.join(', ')}. "This", "it" and "here" mean these clips, above all the last one.`
      : 'SELECTED: nothing.',
    `PLAYHEAD: ${seconds(playheadSec)}. "Now" and "from here on" mean this second.`,
  ].join('\n')

/** Footage may run so much longer or shorter than the sound. */
const SAME_END_SEC = 0.2

/**
 * Chooses between two sets of rules. If a voice lies on the timeline, its end is the measure for
 * the picture; if not, soundEnd is 0 and the picture leads. Advice on overlays and music follows
 * in both cases, but only if there are any.
 */
function buildLengthBlock(rows: AiTimelineRow[], { spokenClipIds, unknownClipIds }: Narration) {
  const soundEnd = timelineEndSec(rows.filter(({ id }) => spokenClipIds.includes(id)))
  // Texts and shapes don't count, since they would hide that the footage has ended.
  const pictureEnd = timelineEndSec(rows.filter(({ kind }) => kind === 'video' || kind === 'image'))
  // Sounds that nobody has listened to are in here too, which is why describeMusic adds a word of
  // caution about them.
  const music = rows.filter(({ id, kind }) => kind === 'audio' && !spokenClipIds.includes(id))
  const end = seconds(soundEnd)
  const length =
    soundEnd === 0
      ? [
          'LENGTH: no voice on a sound lane sets the length. Music and other sounds there follow the picture.',
          'The footage carries its own sound, so a trim cuts words.',
          'Shorten a talking clip only where the NARRATION shows a pause: never cut into a line, nor into the last one. For a length that is too short for all that is said, leave out whole lines.',
        ]
      : [
          'LENGTH CONTRACT: the voice on the sound lane is the master, and the picture is cut to fit it.',
          `The sound runs from 0 to ${end}, the picture from 0 to ${seconds(pictureEnd)}.`,
          `Never cut the voice: trim, split, delete and speed are refused on ${spokenClipIds.join(', ')} and waste a command.`,
          'move, fade, volume and audioFx still work on it.',
          `Every cut and every new overlay stays inside 0 to ${end}.`,
          'If the user wants a shorter video than that, say in words that they have to shorten the voice by hand first.',
          describeLengthGap(soundEnd, pictureEnd),
          'If the user asks for a length beyond the end of the sound, that length takes its place in all of this: the picture goes on after the last word.',
        ]
  // Cutting the picture doesn't take overlays along, so the model is told to move them itself, but
  // only where there are some.
  const hasOverlays = rows.some(({ kind }) => kind === 'text' || kind === 'shape')
  return [
    ...length,
    ...(hasOverlays
      ? [
          'Texts and shapes stay where they are when you cut the picture: in the same answer, move those behind a cut, and delete or move those past the new end.',
        ]
      : []),
    ...describeMusic(music, Math.max(soundEnd, pictureEnd), unknownClipIds),
  ].join('\n')
}

/**
 * endSec is the later end of voice and picture. With a picture until 10 and no voice, a song until
 * 180 is named as too long, while one until 10.1 is not.
 */
function describeMusic(music: AiTimelineRow[], endSec: number, unknownClipIds: string[]) {
  const late = music.filter((sound) => timelineEndSec([sound]) > endSec + SAME_END_SEC)
  return [
    ...(music.length > 0
      ? [
          'Music ends with the video: after your cuts, trim it to where the last picture ends then, and let it go softly with a fade whose outSec is 1 to 2.',
        ]
      : []),
    ...(late.length > 0
      ? [`As it is, ${late.map(({ id }) => id).join(', ')} would play on over black.`]
      : []),
    ...(unknownClipIds.length > 0
      ? [
          `Nobody has heard ${unknownClipIds.join(', ')}: the label and the request tell whether somebody speaks there. If so, don't cut it, and let the picture end with it.`,
        ]
      : []),
  ]
}

/**
 * Called only when there is a voice. A positive gap means that the picture is longer: 10 against
 * 9.7 asks for a trim, 10 against 12.25 asks to stretch by 2.25, and 10 against 10.1 counts as
 * even.
 */
function describeLengthGap(soundEnd: number, pictureEnd: number) {
  const gap = pictureEnd - soundEnd
  const end = seconds(soundEnd)
  if (gap > SAME_END_SEC) {
    return `The picture runs ${seconds(gap)} s past the sound: trim the last visual clip back to ${end} and delete the clips that start after it, so that both end together.`
  }
  if (gap < -SAME_END_SEC) {
    // The gap is negative here, and the minus sign turns it into a plain number of seconds.
    return `The picture stops ${seconds(-gap)} s before the sound ends, and the rest plays on black: stretch the last visual clip to ${end}. Trim it longer if its source allows; else duplicate it, move the copy to the end and freeze it.`
  }
  return 'Picture and sound already end together: every trim, move or delete must leave that true.'
}

/**
 * Used for the mark on a line and for the sentence that explains it, so the two can't drift apart.
 * The space in front parts it from the words before.
 */
const OVER_MUSIC = ' (over music)'

/**
 * Without a single line the model gets a ban on made-up facts in place of a script.
 */
function buildNarrationBlock({ lines, unheard }: Narration) {
  if (lines.length === 0) {
    return [
      'NARRATION: no speech could be read off the timeline.',
      'So you do not know what the video is about.',
      'Texts may only use facts that the request itself gives: never invent a product name, a price or a claim.',
    ].join('\n')
  }
  // Takes two points in time, not a length, so the duration of a line is added to its start first.
  const span = (startSec: number, endSec: number) => `${seconds(startSec)}-${seconds(endSec)}`
  const gaps = unheard.map(({ startSec, endSec }) => span(startSec, endSec))
  return [
    'NARRATION: the words actually spoken, in timeline seconds, from offline speech recognition. Expect small errors.',
    'This is the script, and your only view of the content.',
    'Caption it, take the hook and the call to action from it, and cut on its sentence boundaries.',
    ...lines.map(
      ({ startSec, durationSec, text, isOverMusic }) =>
        `- ${span(startSec, startSec + durationSec)} ${JSON.stringify(text)}${isOverMusic ? OVER_MUSIC : ''}`,
    ),
    ...(lines.some(({ isOverMusic }) => isOverMusic)
      ? [`What is marked${OVER_MUSIC} may be sung: never use the words of a song.`]
      : []),
    ...(gaps.length > 0
      ? [`Nobody has listened to ${gaps.join(', ')}: take no silence there for a pause.`]
      : []),
  ].join('\n')
}

// A small model has forgotten the beginning of a long prompt when it comes to the end.
const MOST_REQUESTS_TOLD = 5
/**
 * Counted from the first command of an answer, whereas of the requests it is the latest that are
 * kept, still in their order.
 */
const MOST_COMMANDS_TOLD = 40

/**
 * Cuts every string, however deep it lies, before it is quoted. Cutting the finished JSON instead
 * could leave a quote or a bracket open.
 */
const inShort = (told: unknown) =>
  JSON.stringify(told, (_, value) =>
    typeof value === 'string' ? value.slice(0, LONGEST_TEXT_TOLD) : value,
  )

/**
 * Undefined when commands came without words. The block below filters that out, and an empty text
 * with it, so no line is written for them.
 */
const wordsOf = (answer: EarlierRequest['answer']) =>
  'text' in answer ? answer.text : answer.words

/** In JSON, so that nothing in it is taken for a part of the prompt. */
const buildEarlierBlock = (earlier: EarlierRequest[]) =>
  [
    'EARLIER: what the user has asked for in this chat, and what you did. A short request goes on from there, and then mostly means what you changed last.',
    '"made" is the id of the clip that a command has made. The user may have changed or undone any of it since: only the listing above tells how the video is now.',
    ...earlier
      .slice(-MOST_REQUESTS_TOLD)
      .flatMap(({ request, answer }) => [
        `- user: ${inShort(request)}`,
        ...('applied' in answer
          ? [`- you did: ${inShort(answer.applied.slice(0, MOST_COMMANDS_TOLD))}`]
          : []),
        ...[wordsOf(answer)].filter(Boolean).map((words) => `- you: ${inShort(words)}`),
      ]),
  ].join('\n')
