/*
 * Runs voiceSourceProblem on a picked recording whose probe is ok, to show when its text keeps it
 * from being used.
 */
import { expect, test } from 'vitest'
import type { PickedRecording } from './recording/referenceClip'
import { voiceSourceProblem } from './submitForm'
import { voiceSettings } from './voiceSettings'
import { DEFAULT_VOICE_SOURCE } from './voiceSource'

const recording = (isConfirmed: boolean): PickedRecording => ({
  id: '1',
  path: '/a.wav',
  modelShare: 1,
  filledIn: { path: '', text: '' },
  isConfirmed,
  probe: { status: 'ok', info: { path: '/a.wav', sizeBytes: 1, durationSeconds: 5 } },
})

// Blank text needs no confirming, since submitFormOf leaves it out; 501 characters are refused
// even when confirmed, as the length is checked first.
test.each([
  ['', false, null],
  [' ', false, null],
  ['chào', false, 'voiceBatch.needConfirm'],
  ['chào', true, null],
  ['x'.repeat(501), true, 'voice.clone.refTextTooLong'],
])('a recording that says "%s", confirmed: %s, lacks %s', (refText, isConfirmed, problem) => {
  const source = { sourceType: 'upload', refAudioPath: '/a.wav', refText } as const
  // Parsing null gives the defaults, so the test states just what differs.
  const settings = voiceSettings.parse(null)
  const cloneSource = { ...DEFAULT_VOICE_SOURCE, ...source }
  expect(
    voiceSourceProblem({ ...settings, mode: 'clone', cloneSource }, recording(isConfirmed), []),
  ).toBe(problem)
})
