import { mainTracks, type ProbedStream, type ProbeOutput } from '../../lib/media/probeResult'

/**
 * Whether FFmpeg can put a file behind another by copying. It takes the place and the format of every
 * track from the first file; where the next one differs, it plays garbled or at another speed.
 */
export function fitsBehind(first: ProbeOutput, next: ProbeOutput) {
  const [before, after] = [mainTracks(first), mainTracks(next)]
  const fits = (kind: keyof typeof after) =>
    after[kind] === undefined || formatOf(after[kind]) === formatOf(before[kind])
  return fits('video') && fits('audio')
}

const formatOf = (track: ProbedStream = {}) => {
  const { index, codec_name, time_base, width, height, pix_fmt, sample_rate, channels } = track
  return [index, codec_name, time_base, width, height, pix_fmt, sample_rate, channels].join()
}
