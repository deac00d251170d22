import {
  type AiTimelineRow,
  formatAiTimelineRow,
  formatPromptNumber,
  REQUEST_MARK,
} from '../../../../../common/editor/aiTimeline'
import { timelineEndSec } from '../../document/clipTimes'
import type { Narration } from '../hearing/buildNarration'
import { AI_EDIT_SYSTEM_PROMPT } from './commandReference'
import AI_EDITING_PLAYBOOK from './playbook.md?raw'

const seconds = formatPromptNumber

/** All that a language model gets to know of a video, and last what the user wants. */
export const buildAiEditPrompt = (
  request: string,
  rows: AiTimelineRow[],
  narration: Narration,
): string =>
  [
    AI_EDIT_SYSTEM_PROMPT,
    AI_EDITING_PLAYBOOK.trim(),
    buildTimelineBlock(rows),
    buildLengthBlock(rows, narration),
    buildNarrationBlock(narration),
    REQUEST_MARK + request.trim(),
  ].join('\n\n')

const buildTimelineBlock = (rows: AiTimelineRow[]) =>
  rows.length === 0
    ? 'CURRENT TIMELINE: (empty)'
    : [
        'CURRENT TIMELINE. Times are seconds. V1 is the top visual lane and drawn above V2; A1 is the first audio lane.',
        'src=in-out/length is what is played of the source, px=WxH the real size of the source in pixels; has= lists what is already applied to the clip.',
        ...rows.map(formatAiTimelineRow),
      ].join('\n')

/** Footage may run so much longer or shorter than the sound. */
const SAME_END_SEC = 0.2

function buildLengthBlock(rows: AiTimelineRow[], { spokenClipIds }: Narration) {
  const soundEnd = timelineEndSec(rows.filter(({ id }) => spokenClipIds.includes(id)))
  const pictureEnd = timelineEndSec(rows.filter(({ kind }) => kind === 'video' || kind === 'image'))
  if (soundEnd === 0) {
    return [
      'LENGTH: no voice on a sound lane sets the length. Music and other sounds there follow the picture.',
      'The footage carries its own sound, so a trim cuts words.',
      'Shorten a talking clip only where the NARRATION shows a pause, and never past its last line.',
    ].join('\n')
  }
  const end = seconds(soundEnd)
  return [
    'LENGTH CONTRACT: the voice on the sound lane is the master, and the picture is cut to fit it.',
    `The sound runs from 0 to ${end}, the picture from 0 to ${seconds(pictureEnd)}.`,
    'Never cut the sound: trim, split, delete and speed are refused on an audio clip and waste a command.',
    'move, fade, volume and audioFx still work on it.',
    `Every cut and every new overlay stays inside 0 to ${end}.`,
    describeLengthGap(soundEnd, pictureEnd),
  ].join('\n')
}

function describeLengthGap(soundEnd: number, pictureEnd: number) {
  const gap = pictureEnd - soundEnd
  const end = seconds(soundEnd)
  if (gap > SAME_END_SEC) {
    return `The picture runs ${seconds(gap)} s past the sound: trim the last visual clip back to ${end} and delete the clips that start after it, so that both end together.`
  }
  if (gap < -SAME_END_SEC) {
    return `The picture stops ${seconds(-gap)} s before the sound ends, and the rest plays on black: stretch the last visual clip to ${end}. Trim it longer if its source allows; else duplicate it, move the copy to the end and freeze it.`
  }
  return 'Picture and sound already end together: every trim, move or delete must leave that true.'
}

function buildNarrationBlock({ lines, unheard }: Narration) {
  if (lines.length === 0) {
    return [
      'NARRATION: no speech could be read off the timeline.',
      'So you do not know what the video is about.',
      'Texts may only use facts that the request itself gives: never invent a product name, a price or a claim.',
    ].join('\n')
  }
  const span = (startSec: number, endSec: number) => `${seconds(startSec)}-${seconds(endSec)}`
  const gaps = unheard.map(({ startSec, endSec }) => span(startSec, endSec))
  return [
    'NARRATION: the words actually spoken, in timeline seconds, from offline speech recognition. Expect small errors.',
    'This is the script, and your only view of the content.',
    'Caption it, take the hook and the call to action from it, and cut on its sentence boundaries.',
    ...lines.map(
      ({ startSec, durationSec, text }) =>
        `- ${span(startSec, startSec + durationSec)} ${JSON.stringify(text)}`,
    ),
    ...(gaps.length > 0
      ? [`Nobody has listened to ${gaps.join(', ')}: take no silence there for a pause.`]
      : []),
  ].join('\n')
}
