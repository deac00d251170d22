/*
 * Feeds hand-written `ffprobe` output to the parser and checks how its text becomes numbers, and
 * what stands in for values that are missing or unreadable.
 */
import { expect, test } from 'vitest'
import { parseProbeResult } from './probeResult'

const videoInfo = (stream: object) =>
  parseProbeResult('clip.mov', { streams: [{ codec_type: 'video', ...stream }] })

// A rate needs exactly two parts and a finite result; 0/0 gives NaN and so counts as unknown.
test.each([
  ['30000/1001', 29.97],
  ['25/1', 25],
  ['0/0', null],
  ['30', null],
  ['30/1/1', null],
])('reads the frame rate %s as %s', (r_frame_rate, fps) => {
  const info = videoInfo({ r_frame_rate })
  expect(info.fps && Number(info.fps.toFixed(2))).toBe(fps)
})

test.each([
  [{ side_data_list: [{}, { rotation: -90 }], tags: { rotate: '180' } }, 270],
  [{ tags: { rotate: '90' } }, 90],
  [{ side_data_list: [{ rotation: 360 }] }, 0],
  [{ side_data_list: [{ rotation: -135 }] }, 270],
  [{ tags: { rotate: 'left' } }, 0],
  [{}, 0],
])('reads the rotation of %j as %d', (stream, rotation) => {
  expect(videoInfo(stream).rotation).toBe(rotation)
})

// `toEqual` passes over `picture_secs`, which is undefined here.
test('leaves open what the file does not say', () => {
  expect(parseProbeResult('odd.bin', { format: { duration: 'N/A' } })).toEqual({
    path: 'odd.bin',
    video_codec: null,
    audio_codec: null,
    width: null,
    height: null,
    fps: null,
    sample_rate: null,
    channels: null,
    duration_secs: 0,
    pixel_format: null,
    rotation: 0,
    has_ai_speech: false,
  })
})
