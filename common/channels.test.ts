/*
 * Runs the argument forms of the channel table on sample requests, with no host behind them. One
 * table of cases must come through `parse` unchanged, the other must fail; both try a channel's
 * first argument only.
 */
import { expect, test } from 'vitest'
import { channels } from './channels'
import { defaultPostSettings } from './tiktok'

const upload = {
  userDataDir: '/profiles/a',
  proxy: { server: 'proxy:8080', bypass: '.local' },
  jobId: 'job',
  profileId: 'a',
  tiktokUsername: null,
  videoPath: '/videos/a.mp4',
  caption: '',
  settings: defaultPostSettings(),
}
/**
 * `list` checks only that `specs` is an array, so this entry needs no more of a `ComboSpec`.
 */
const batch = { batchId: 'b', specs: [{ id: 's' }], projectDir: '/p', outputDir: '/p/videos' }

test.each([
  ['every field of the records inside', channels['tiktok:upload_start'], upload],
  ['absent options', channels.generate_batch, batch],
  ['a volume that was not a number', channels.generate_batch, { ...batch, voiceVolume: null }],
])('lets %s through', (_what, { args }, argument) => {
  // `z.object` drops keys it doesn't name, so comparing the result also catches a field forgotten
  // in a form.
  expect(args[0].parse(argument)).toEqual(argument)
})

test.each([
  ['a missing field', channels.scene_detect, {}],
  ['a list for a record', channels.save_pools, { storageDir: '/p', pools: [] }],
  ['a post for nobody knows whom', channels['tiktok:upload_start'], { ...upload, settings: {} }],
  ['a record for a list', channels.generate_batch, { ...batch, specs: {} }],
  ['a path that is no text', channels['fs:trash'], { path: '/p' }],
])('refuses %s', (_what, { args }, argument) => {
  expect(args[0].safeParse(argument).success).toBe(false)
})
