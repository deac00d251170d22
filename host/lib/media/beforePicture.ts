import type { ProbeOutput } from './probeResult'

/**
 * Whether a film has no index, like those of many cameras and all broadcasts. FFmpeg jumps anywhere into
 * it, and shows nothing before the next key picture.
 */
export const hasNoIndex = ({ format }: ProbeOutput) =>
  format?.format_name?.startsWith('mpeg') === true

/** Within these seconds there is one: usual encoders write it after 250 pictures at the latest. */
export const KEY_PICTURE_SECS = 20

/**
 * Where FFmpeg may begin to read a file at the earliest, unless from its start: from a jump to the first
 * moments of an FLV or AVI file it comes back at the second key picture.
 */
export const FIRST_JUMP_SECS = 0.2
