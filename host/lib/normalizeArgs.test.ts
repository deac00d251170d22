/*
 * Feeds hand-made `ffprobe` output to `describeSource` and checks what it concludes: which tracks
 * count, where the picture ends and how long the sound is. `checkVideoMatchesTarget` then tells
 * from such a description whether the picture can be copied. Each row changes a few fields of the
 * sample tracks below, so a row shows just what matters to it.
 */
import { expect, test } from 'vitest'
import { checkVideoMatchesTarget, describeSource } from './normalizeArgs'
import type { ProbeOutput } from './probeResult'

type Track = NonNullable<ProbeOutput['streams']>[number]

const picture: Track = {
  ...{ index: 0, codec_type: 'video', codec_name: 'h264', pix_fmt: 'yuv420p' },
  ...{ width: 1080, height: 1920, r_frame_rate: '30/1', avg_frame_rate: '30/1' },
  ...{ start_time: '0.000000', duration: '4.000000' },
}
const cover: Track = {
  ...{ index: 0, codec_type: 'video', codec_name: 'mjpeg', width: 600, height: 600 },
  disposition: { attached_pic: 1 },
}
const sound: Track = { index: 1, codec_type: 'audio', codec_name: 'aac' }

const describe = (streams: Track[], format: ProbeOutput['format'] = {}) =>
  describeSource('/clip.mov', { streams, format })

// 30000/1001 is 29.97 and near enough to 30. An average of 27 beside a nominal 30 gives unequal
// lengths away.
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

test('looks past a cover and a sound that FFmpeg does not know', () => {
  // Without a `codec_name` it is passed over, so the sound at index 2 is taken instead.
  const spatial = { index: 1, codec_type: 'audio' }
  const source = describe([cover, spatial, { ...sound, index: 2 }, { ...picture, index: 3 }])
  expect(source).toMatchObject({ video_codec: 'h264', audio_codec: 'aac', soundIndex: 2 })
  expect(describe([cover, spatial])).toMatchObject({ video_codec: null, soundIndex: null })
})

// The tag goes before the track's own duration, and that before the file's. The start counts from
// the file's start: 2.5 - 1.5 + 4 = 5.
test.each([
  ['the track', picture, { duration: '9' }, 4],
  ['the tag', { ...picture, duration: '9', tags: { DURATION: '00:01:02.500000000' } }, {}, 62.5],
  ['the file', { ...picture, duration: undefined }, { duration: '5' }, 5],
  ['a start later than the sound', { ...picture, start_time: '2.5' }, { start_time: '1.5' }, 5],
  ['nothing', { ...picture, duration: undefined }, { start_time: '-0.007' }, null],
])('knows the end of the picture from %s', (_, track, format, secs) => {
  expect(describe([track, sound], format).pictureSecs).toBe(secs)
})

const mp4 = { format_name: 'mov,mp4,m4a,3gp,3g2,mj2', duration: '4' }
const matroska = { format_name: 'matroska,webm', duration: '4' }
// The Matroska tag tells where the sound ends, so 3 - 1 leaves 2 s. The file's 4 s never stand in
// for a missing length of the sound.
test.each([
  ['that ends before the picture', { duration: '2' }, mp4, 2],
  ['that begins late', { start_time: '1', tags: { DURATION: '00:00:03.000000000' } }, matroska, 2],
  ['that tells nothing', {}, matroska, null],
  ['whose length is only estimated', { duration: '4' }, { format_name: 'mp3' }, null],
])('knows the length of a sound %s', (_, different, format, secs) => {
  expect(describe([picture, { ...sound, ...different }], format).soundSecs).toBe(secs)
})
