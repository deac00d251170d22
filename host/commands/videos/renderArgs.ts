import { DEFAULT_FPS } from '../../../common/media'
import { AAC } from '../../lib/media/sound'

/** A clip as it plays in a video. */
export interface PlayedClip {
  path: string
  /** The second at which to leave the clip; null plays it whole. */
  outpoint: number | null
  /** How long it plays. */
  secs: number
}

const FRAME_SECS = 1 / DEFAULT_FPS

/** Rounded down to the list's three decimals: the picture that starts there must stay out. */
const afterFrames = (frames: number) => Math.floor((frames * 1000) / DEFAULT_FPS) / 1000

/** Leaves a clip of `secs` between two pictures. */
export function leaveAt(path: string, secs: number, outpoint: number | null): PlayedClip {
  if (outpoint === null || outpoint > secs - FRAME_SECS / 2) return { path, outpoint: null, secs }
  const end = afterFrames(Math.max(1, Math.round(outpoint * DEFAULT_FPS)))
  return { path, outpoint: end, secs: end }
}

/** Keeps what plays until the voice-over ends; its last picture may last a little longer. */
export function endWithVoice(clips: PlayedClip[], voiceSecs: number) {
  const kept: PlayedClip[] = []
  let left = voiceSecs
  for (const clip of clips) {
    if (left <= 0) break
    const untilEnd = Math.ceil(left * DEFAULT_FPS - 0.01) * FRAME_SECS
    const cut = leaveAt(clip.path, clip.secs, untilEnd)
    kept.push(cut.outpoint === null ? clip : cut)
    left -= clip.secs
  }
  return kept
}

/** A length without what rounding has taken off. */
export const wholePictures = (secs: number) => Math.round(secs * DEFAULT_FPS) / DEFAULT_FPS

export const totalSecs = (lengths: number[]) => lengths.reduce((sum, secs) => sum + secs, 0)

export interface BatchRenderOptions {
  /** Keeps the clips' own sound. */
  keepAudio: boolean
  /** Plays the voice-overs. */
  voiceAudio: boolean
  /** How loud the two are when they are mixed; 1 leaves them as they are. */
  sourceVolume: number
  voiceVolume: number
  /** In FFmpeg's notation. */
  audioBitrate?: string
}

/**
 * Brings the clips' sound back in step where one is joined to the next: every clip's last packet is
 * a little longer than the clip. What is too much is cut, since playing faster can be heard.
 */
const IN_STEP = 'aresample=async=1:min_hard_comp=0.001'

function soundArgs({ keepAudio, voiceAudio, sourceVolume, voiceVolume }: BatchRenderOptions) {
  if (voiceAudio && keepAudio) {
    const mix = `[0:a]${IN_STEP}[clips];${mixFilter(sourceVolume, voiceVolume, 'clips')}`
    return ['-filter_complex', mix, '-map', '[aout]']
  }
  if (voiceAudio) return ['-map', '1:a']
  if (keepAudio) return ['-map', '0:a', '-af', IN_STEP]
  return ['-an']
}

/** Joins the listed clips as they are, and encodes only the sound. */
export const buildRenderArgs = (
  videoList: string,
  audioList: string,
  endSecs: number,
  options: BatchRenderOptions,
) => [
  // Else the picture starts 21 ms late, to make room for the lead-in of the first clip's sound.
  '-copyts',
  ...['-f', 'concat', '-safe', '0', '-i', videoList],
  ...(options.voiceAudio ? ['-f', 'concat', '-safe', '0', '-i', audioList] : []),
  ...['-map', '0:V:0', '-c:v', 'copy'], // the picture, but no cover
  ...soundArgs(options),
  ...(options.voiceAudio || options.keepAudio ? AAC : []),
  ...(options.audioBitrate ? ['-b:a', options.audioBitrate] : []),
  ...(options.voiceAudio ? ['-shortest'] : []),
  ...['-t', endSecs.toFixed(6)],
  ...['-movflags', '+faststart'],
]

const clampVolume = (volume: number) =>
  Number.isFinite(volume) ? Math.min(2, Math.max(0, volume)) : 1

/** Plays the voice-over (input 1) over the clips' own sound. */
export function mixFilter(sourceVolume: number, voiceVolume: number, clips = '0:a') {
  const stages: string[] = []
  const atVolume = (input: string, volume: number, label: string) => {
    if (volume === 1) return `[${input}]`
    stages.push(`[${input}]volume=${volume.toFixed(2)}[${label}];`)
    return `[${label}]`
  }
  const inputs =
    atVolume(clips, clampVolume(sourceVolume), 's') + atVolume('1:a', clampVolume(voiceVolume), 'v')
  const mix = 'amix=inputs=2:duration=shortest:normalize=0,alimiter=limit=0.97'
  return `${stages.join('')}${inputs}${mix}[aout]`
}
