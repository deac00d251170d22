import { execFileSync } from 'node:child_process'
import { chmodSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect, Layer } from 'effect'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { NormalizeItem } from '../../../common/videos'
import { FfmpegRunner } from '../../services/FfmpegRunner'
import { FfmpegSidecar } from '../../services/FfmpegSidecar'
import { HardwareAccel } from '../../services/HardwareAccel'
import { TaskState } from '../../services/TaskState'
import { EncodedClips } from './EncodedClips'
import { normalizeBatch } from './normalize'

let dir: string
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), 'normalize-'))
  vi.spyOn(process, 'platform', 'get').mockReturnValue('linux')
})
afterEach(() => {
  vi.restoreAllMocks()
  rmSync(dir, { recursive: true })
})

/** An `ffmpeg` with a hardware encoder. It notes its runs, and those with one of `faults` fail. */
function ffmpegThatFails(source: string, ...faults: string[]) {
  const ffmpegPath = join(dir, 'ffmpeg')
  const script = `#!/bin/sh
case "$*" in *nullsrc*) exit;; *framecrc*) exec ffmpeg "$@";; esac
echo "$*" >> '${dir}/runs'
case "$*" in ${faults.map((fault) => `*${fault}*`).join('|')}) exit 1;; esac
for output; do :; done
cp '${source}' "$output"`
  writeFileSync(ffmpegPath, script)
  chmodSync(ffmpegPath, 0o755)
  return ffmpegPath
}

test('a hardware encoder stays in use when it fails at first', async () => {
  const source = join(dir, 'clip.mp4')
  const inputs = ['-f', 'lavfi', '-i', 'color=s=16x16:d=3', '-f', 'lavfi', '-i', 'sine=d=3']
  execFileSync('ffmpeg', ['-v', 'error', ...inputs, source])

  const ffmpegPath = ffmpegThatFails(source, '-hwaccel', 'loudnorm')
  const services = Layer.mergeAll(
    ...([FfmpegRunner.layer, HardwareAccel.layer, EncodedClips.layer(join(dir, 'kept'))] as const),
  ).pipe(
    Layer.provideMerge(TaskState.layer),
    Layer.provide(Layer.succeed(FfmpegSidecar, { ffmpegPath, ffprobePath: 'ffprobe' })),
  )
  const item: NormalizeItem = {
    ...{ id: 'clip', input_path: source, output_path: join(dir, 'out.mp4'), media_type: 'video' },
  }
  const batch = normalizeBatch('1', [item], () => {})
  expect(await Effect.runPromise(Effect.provide(batch, services))).toMatchObject([
    { success: true, duration_secs: 3 },
  ])

  const runs = readFileSync(join(dir, 'runs'), 'utf8').trim().split('\n')
  const has = (option: string) => runs.map((run) => run.includes(option))
  expect(has('h264_nvenc')).toEqual([true, true, true, true])
  expect(has('-hwaccel cuda')).toEqual([true, true, false, false])
  expect(has('loudnorm')).toEqual([true, false, true, false])
})
