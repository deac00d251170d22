/*
 * Checks the making and probing of a clip against a fake host, whose `answers` each test changes
 * where it needs to. The setup before each test describes a sound-only recording of 9 s, a speech
 * model that is there and a trim that succeeds, so a test names just what differs. The trim is a
 * mock of its own, which lets tests look at the part that was asked for.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { MediaInfo } from '../../../../../common/media'
import type { SttAnalysis } from '../../../../../common/speech'
import { answers, hostState } from '../../../../gallery/fakeHost'
import { prepareReferenceFile, probeReferenceClip } from './prepareReferenceFile'

const refuse = () => Promise.reject(new Error('refused'))
const media = (duration_secs: number, codecs: Partial<MediaInfo> = {}) =>
  ({ video_codec: null, audio_codec: 'aac', duration_secs, ...codecs }) as MediaInfo

/** Somebody speaks from 0.3 s on, and says a word every two seconds. */
const analysis: SttAnalysis = {
  speech: [{ startSec: 0.3, endSec: 8.5 }],
  text: 'CHÀO cả nhà mình nhé',
  tokens: ['▁CHÀO', '▁cả', '▁nhà', '▁mình', '▁nhé'],
  timestamps: [0.3, 2, 4, 6, 8],
  rms: [],
  rmsHopSec: 0.02,
  durationSec: 9,
}

const trim = vi.fn()
const prepare = () => prepareReferenceFile('/clips/a.m4a', '/project', { language: 'vi' })

beforeEach(() => {
  // The failures provoked here are logged by the code under test and would clutter the output.
  vi.spyOn(console, 'error').mockReturnValue()
  trim.mockReset().mockReturnValue({ success: true })
  Object.assign(answers, {
    probe_media: () => media(9),
    'stt:has_model': () => true,
    'stt:knows_words': () => true,
    'voice:analyze_ref': () => analysis,
    trim_audio: trim,
    copy_file_to_project: () => '/project/voices/samples/a.m4a',
  })
})

test('the clip is cut where somebody speaks, and what is said goes with it', async () => {
  expect(await prepare()).toEqual({
    status: 'ok',
    path: expect.stringMatching(/^\/project\/voices\/samples\/[0-9a-f-]{36}\.ref\.wav$/),
    text: 'chào cả nhà mình nhé',
  })
  // Speech begins at 0.3 s, and a lead of 0.05 s puts the start at 0.25. The 8.75 s from there to
  // the end lie between 8 and 10, so all of them are taken.
  const part = { start_seconds: 0.25, duration_seconds: 8.75, fade_seconds: 0.03 }
  expect(trim).toHaveBeenCalledWith(
    expect.objectContaining({ input: expect.objectContaining(part) }),
  )
})

// In the first row the recording is still analysed, so the window is found and only the words are
// missing. In the second nothing is analysed: the clip starts at 0 and lasts the smaller of 10 s
// and the 9 s there are.
test.each<[string, typeof answers, { start_seconds: number; duration_seconds: number }]>([
  [
    'knows no words',
    { 'stt:knows_words': () => false },
    { start_seconds: 0.25, duration_seconds: 8.75 },
  ],
  [
    'does not come',
    { 'stt:has_model': () => false, 'stt:download_model': refuse },
    { start_seconds: 0, duration_seconds: 9 },
  ],
])('where the speech model %s, the text is left to the user', async (_, model, part) => {
  Object.assign(answers, model)
  expect(await prepare()).toMatchObject({ status: 'ok', text: null })
  expect(trim).toHaveBeenCalledWith(
    expect.objectContaining({ input: expect.objectContaining(part) }),
  )
})

const video = { video_codec: 'h264' }
// The trim fails in every row, but the first three are turned away before it. The last two get
// that far and may not fall back to a copy: one is a video, the other has 12 s where 10 are the
// most.
test.each([
  ['audioProbeFailed', refuse],
  ['videoNoAudio', () => media(20, { ...video, audio_codec: null })],
  ['audioTooShort', () => media(7.9)],
  ['videoExtractFailed', () => media(9, video)],
  ['audioTrimFailed', () => media(12)],
])('%s', async (problem, probe_media) => {
  trim.mockReturnValue({ success: false })
  Object.assign(answers, { probe_media })
  expect(await prepare()).toEqual({ status: 'error', messageKey: `voice.clone.${problem}` })
})

test('a short recording that cannot be cut is copied, or else used where it is', async () => {
  trim.mockImplementation(refuse)
  expect(await prepare()).toEqual({
    status: 'ok',
    path: '/project/voices/samples/a.m4a',
    text: null,
  })
  // With the copy refused as well, the picked path itself is the last resort.
  answers.copy_file_to_project = refuse
  expect(await prepare()).toEqual({ status: 'ok', path: '/clips/a.m4a', text: null })
})

// Both limits are themselves allowed: exactly 15 MiB and exactly 8 s pass, one byte more or 7.9 s
// does not. A size of null leaves the file out of the fake host, so its probe has to fail although
// the media answer is fine.
test.each([
  [15 * 1024 ** 2, 8, { status: 'ok' }],
  [15 * 1024 ** 2 + 1, 8, { error: { messageKey: 'voice.clone.audioTooLarge' } }],
  [1, 7.9, { error: { messageKey: 'voice.clone.audioTooShort' } }],
  [null, 8, { error: { messageKey: 'voice.clone.audioProbeFailed' } }],
])('a clip of %s bytes and %s s', async (size, secs, probe) => {
  hostState.files = new Map(size === null ? [] : [['/a.wav', { url: '', size }]])
  answers.probe_media = () => media(secs)
  expect(await probeReferenceClip('/a.wav')).toMatchObject(probe)
})
