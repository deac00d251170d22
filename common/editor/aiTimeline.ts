import type { MediaKind } from '../editor'

/** A clip as the assistant is told of it. */
export interface AiTimelineRow {
  id: string
  kind: MediaKind | 'text' | 'shape'
  label: string
  /** V1, V2 … for lanes of pictures and A1, A2 … for those of sound. */
  track: string
  startSec: number
  durationSec: number
  speed: number
  /** Of the file, where that has a picture. */
  width?: number
  height?: number
  /** The seconds of the file that are played, and its length, where it has times. */
  inSec?: number
  outSec?: number
  sourceSec?: number
  /** What the clip has already. */
  has?: string
  /** Of the picture and the sound, where they are changed. */
  scale?: number
  volume?: number
  /** Of a text: its colour and size, and how far below the middle it stands. */
  look?: { color: string; sizePx: number; y: number }
  /** All of a text that is longer than its label. */
  text?: string
}

export const formatPromptNumber = (value: number): string => String(Number(value.toFixed(2)))

export function formatAiTimelineRow(row: AiTimelineRow): string {
  const { id, kind, track, startSec, durationSec, speed, width, height, has, label } = row
  const { inSec, outSec, sourceSec, scale, volume, look, text } = row
  const isTimed = inSec !== undefined && outSec !== undefined && sourceSec !== undefined
  const source =
    isTimed &&
    `${[inSec, outSec].map(formatPromptNumber).join('-')}/${formatPromptNumber(sourceSec)}`
  const fields: [name: string, value: string | number | false | undefined][] = [
    ['clipId', id],
    ['kind', kind],
    ['track', track],
    ['start', formatPromptNumber(startSec)],
    ['dur', formatPromptNumber(durationSec)],
    ['src', source],
    ['speed', speed !== 1 && formatPromptNumber(speed)],
    ['px', width !== undefined && height !== undefined && `${width}x${height}`],
    ['has', has],
    ['scale', scale !== undefined && formatPromptNumber(scale)],
    ['volume', volume !== undefined && formatPromptNumber(volume)],
    ['color', look?.color],
    ['sizePx', look && formatPromptNumber(look.sizePx)],
    ['y', look && formatPromptNumber(look.y)],
    ['label', JSON.stringify(label)],
    ['text', text && JSON.stringify(text)],
  ]
  const written = fields.flatMap(([name, value]) => (value ? `${name}=${value}` : []))
  return `- ${written.join(' ')}`
}

/** Stands before what the user asks for, at the end of the prompt. */
export const REQUEST_MARK = 'REQUEST: '

const ROW = /^- clipId=(\S+) kind=(\w+) track=\S+ start=([\d.]+) dur=([\d.]+)/gm

/** What can be read off a prompt without a language model. */
export function readEditPrompt(prompt: string) {
  const [before = '', ...rest] = prompt.split(`\n${REQUEST_MARK}`)
  const clips = [...before.matchAll(ROW)].map(([, id = '', kind = '', start, duration]) => ({
    id,
    kind,
    endSec: Number(start) + Number(duration),
  }))
  return { clips, request: rest.join('\n') }
}
