/*
 * Feeds made-up probe results through describeSource and asks whether the picture or sound already
 * fits the target, or has to be encoded. No FFmpeg runs here. The rows start from a track that
 * fits and change it in one respect at most, so a wrong answer points to a single condition.
 */
import { expect, test } from 'vitest'
import type { ProbeOutput } from '../../lib/media/probeResult'
import { checkAudioMatchesTarget, checkVideoMatchesTarget, describeSource } from './normalizeArgs'

type Track = NonNullable<ProbeOutput['streams']>[number]

const picture: Track = {
  index: 0,
  codec_type: 'video',
  codec_name: 'h264',
  pix_fmt: 'yuv420p',
  width: 1080,
  height: 1920,
  r_frame_rate: '30/1',
  avg_frame_rate: '30/1',
  start_time: '0.000000',
  duration: '4.000000',
}
const cover: Track = {
  index: 0,
  codec_type: 'video',
  codec_name: 'mjpeg',
  width: 600,
  height: 600,
  disposition: { attached_pic: 1 },
}
const sound: Track = { index: 1, codec_type: 'audio', codec_name: 'aac' }

/**
 * The lengths in `read` can stay fixed because neither check looks at them.
 */
const describe = (streams: Track[], format: ProbeOutput['format'] = {}) =>
  describeSource('/clip.mov', {
    streams,
    format,
    read: { pictureSecs: 4, soundSecs: 4, fileSecs: 4, pictureTimes: [], hidesPictures: false },
  })

// This check alone doesn't decide on a copy: normalizePicture also wants the clip to be joinable.
// A rate may be off by less than 0.5, so 29.97 passes for 30, while an average of 27 is 3 away.
test.each([
  ['as it should be', {}, true],
  ['of 29.97 pictures a second', { r_frame_rate: '30000/1001' }, true],
  ['of 25 pictures a second', { r_frame_rate: '25/1', avg_frame_rate: '25/1' }, false],
  ['with pictures of unequal length', { avg_frame_rate: '27/1' }, false],
  ['lying on its side', { width: 1920, height: 1080 }, false],
  ['turned by its metadata', { side_data_list: [{ rotation: -180 }] }, false],
  ['with pixels that are not square', { sample_aspect_ratio: '4:3' }, false],
  ['with finer colours', { pix_fmt: 'yuv444p' }, false],
  ['that begins with sound alone', { start_time: '0.500000' }, false],
])('a clip %s: is its picture copied?', (_, different, copied) => {
  expect(checkVideoMatchesTarget(describe([{ ...picture, ...different }]))).toBe(copied)
})

const voice = { ...sound, codec_name: 'pcm_s16le', sample_rate: '48000', channels: 2 }

test.each([
  ['as it should be', {}, true],
  ['of 44,100 samples a second', { sample_rate: '44100' }, false],
  ['of one channel', { channels: 1 }, false],
  ['that is compressed', { codec_name: 'aac' }, false],
])('a voice-over %s: is it copied?', (_, different, copied) => {
  expect(checkAudioMatchesTarget(describe([{ ...voice, ...different }]))).toBe(copied)
})

test('looks past a cover and a sound that FFmpeg does not know', () => {
  const spatial = { index: 1, codec_type: 'audio' }
  // The sound's index counts all tracks, as `0:2` does in FFmpeg's `-map`, so it is 2 although
  // this is only the second sound.
  const source = describe([cover, spatial, { ...sound, index: 2 }, { ...picture, index: 3 }])
  expect(source).toMatchObject({ video_codec: 'h264', audio_codec: 'aac', soundIndex: 2 })
  expect(describe([cover, spatial])).toMatchObject({ video_codec: null, soundIndex: null })
})
