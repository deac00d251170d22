import { clamp01 } from '../../../common/arithmetic'
import type { ExportAudio, ExportClip } from '../../../common/editor'
import { DEFAULT_SAMPLE_RATE } from '../../../common/media'
import { FIRST_JUMP_SECS } from '../../lib/media/beforePicture'
import { atempoChain, rounded, secondsArg } from '../../lib/media/filters'
import { FROM_START, MONO_TO_STEREO } from '../../lib/media/sound'

export interface Sound {
  clip: ExportClip & { audio: ExportAudio }
  /** The number of the track in the clip's file. */
  track: number
  channels: number
  /** The seconds of the clip between which it is heard, if not all. */
  part?: { from: number; to: number }
}

const cutFrom = (start: string) => `atrim=${start},asetpts=PTS-STARTPTS`

/** Samples by which the filter against noise is late. */
const DENOISE_DELAY = 1200

const audioCleanFilters = ({ denoise, enhance }: ExportAudio) => [
  ...(denoise ? [`afftdn=nr=12:nf=-25,${cutFrom(`start_sample=${DENOISE_DELAY}`)}`] : []),
  ...(enhance ? ['highpass=f=90,equalizer=f=3000:t=q:w=1.5:g=3'] : []),
]

/**
 * Mixes sounds as loud as they are, to this length. Silence comes first, since a mix whose first sound
 * is empty would never end; `silence` is its label, as one graph may hold two mixes.
 */
const mix = (sounds: string[], secs: number, silence: string) => {
  const end = `atrim=end_sample=${sampleAt(secs)}`
  const together = `amix=inputs=${sounds.length + 1}:normalize=0:dropout_transition=0`
  return [
    `anullsrc=r=${DEFAULT_SAMPLE_RATE}:cl=stereo,${end}${silence}`,
    `${silence}${sounds.join('')}${together},${end}`,
  ].join(';')
}

/** What is decoded first after a jump into a file is damaged, so that more is read than is heard. */
const MARGIN_SECS = 0.2

const secsBefore = ({ in_sec }: ExportClip) =>
  in_sec < MARGIN_SECS + FIRST_JUMP_SECS ? in_sec : MARGIN_SECS

function inputArgs(clip: ExportClip) {
  const { in_sec, duration_sec, speed, input_path } = clip
  const start = in_sec - secsBefore(clip)
  const end = in_sec + duration_sec * speed + MARGIN_SECS
  const jump = start > 0 ? ['-ss', secondsArg(start)] : []
  return [...jump, '-t', secondsArg(end - start), '-i', input_path]
}

/** Silence stands for what the file lacks, since it is heard first. */
const backwards = (secs: number) =>
  `atrim=end=${secondsArg(secs)},apad=whole_dur=${secondsArg(secs)},areverse`

export const sampleAt = (second: number) => Math.max(0, Math.round(second * DEFAULT_SAMPLE_RATE))

/** Counts in samples where a clip begins and ends, so that one that was split plays on smoothly. */
function soundFilters({ clip, channels, part }: Sound) {
  const { audio, start_sec, duration_sec, speed, fade_in_sec, fade_out_sec } = clip
  const first = sampleAt(start_sec)
  const sampleOfClip = (sec: number) => sampleAt(start_sec + sec) - first
  const from = sampleOfClip(part?.from ?? 0)
  const to = sampleOfClip(part?.to ?? duration_sec)
  const fadeOut = Math.max(0, duration_sec - fade_out_sec)
  const readBefore = secsBefore(clip)
  const leadIn = clip.reverse ? MARGIN_SECS : readBefore
  return [
    `${FROM_START}:osr=${DEFAULT_SAMPLE_RATE}`,
    ...audioCleanFilters(audio),
    ...(clip.reverse ? [backwards(readBefore + duration_sec * speed + MARGIN_SECS)] : []),
    channels === 1 ? MONO_TO_STEREO : 'aformat=channel_layouts=stereo',
    ...(speed === 1 ? [] : [atempoChain(speed)]),
    // Not before, since a sound of another tempo begins softly.
    cutFrom(`start=${secondsArg(leadIn / speed)}`),
    `volume=${rounded(clamp01(audio.volume ?? 1))}`,
    ...(fade_in_sec > 0 ? [`afade=in:d=${secondsArg(fade_in_sec)}`] : []),
    ...(fade_out_sec > 0
      ? [`afade=out:st=${secondsArg(fadeOut)}:d=${secondsArg(fade_out_sec)}`]
      : []),
    cutFrom(`start_sample=${from}:end_sample=${to}`),
    `adelay=${first + from}S:all=1`,
  ]
}

const GIVE_WAY = 'sidechaincompress=threshold=0.05:ratio=8:attack=5:release=250'

/** Presses the ducked sounds down while one of the voices is heard; answers what is left to mix. */
function duck(voices: string[], ducked: string[], secs: number) {
  if (voices.length === 0 || ducked.length === 0) {
    return { filters: [], heard: [...voices, ...ducked] }
  }
  const keys = ducked.map((_, index) => `[key${index}]`)
  return {
    filters: [
      `${mix(voices, secs, '[quiet]')},asplit=${keys.length + 1}[voices]${keys.join('')}`,
      ...ducked.map((sound, index) => `${sound}${keys[index]}${GIVE_WAY}[ducked${index}]`),
    ],
    heard: ['[voices]', ...ducked.map((_, index) => `[ducked${index}]`)],
  }
}

export function buildAudioChain(sounds: Sound[], secs: number) {
  const voices: string[] = []
  const ducked: string[] = []
  const clips = sounds.map((sound, index) => {
    const label = `[sound${index}]`
    const group = sound.clip.audio.duck ? ducked : voices
    group.push(label)
    return `[${index}:${sound.track}]${soundFilters(sound).join()}${label}`
  })
  const { filters, heard } = duck(voices, ducked, secs)
  return {
    inputs: sounds.map(({ clip }) => inputArgs(clip)),
    filters: [...clips, ...filters, `${mix(heard, secs, '[silence]')}[out]`],
  }
}
