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

/** Stands in for FFmpeg, but where that reads a file to its end. It notes what it encodes. */
function program(script: string) {
  const ffmpegPath = join(dir, 'ffmpeg')
  const text = `#!/bin/sh
case "$*" in *framecrc*) exec ffmpeg "$@";; *nullsrc*) ;; *) echo "$*" >> '${dir}/runs';; esac
${script}`
  writeFileSync(ffmpegPath, text)
  chmodSync(ffmpegPath, 0o755)
  return ffmpegPath
}

const SOFTWARE = 'case "$*" in *nullsrc*) exit 1;; esac\n'
const REAL = `${SOFTWARE}exec ffmpeg "$@"`

/** Normalises a clip with sound, and answers with the result and with what was encoded for it. */
async function normalize(source: string, ffmpegPath: string, needed_secs?: number) {
  const services = Layer.mergeAll(
    ...([FfmpegRunner.layer, HardwareAccel.layer, EncodedClips.layer(join(dir, 'kept'))] as const),
  ).pipe(
    Layer.provideMerge(TaskState.layer),
    Layer.provide(Layer.succeed(FfmpegSidecar, { ffmpegPath, ffprobePath: 'ffprobe' })),
  )
  const item: NormalizeItem = {
    ...{ id: 'clip', input_path: source, output_path: join(dir, 'out.mp4'), media_type: 'video' },
    needed_secs,
  }
  const batch = normalizeBatch('1', [item], () => {})
  const [result] = await Effect.runPromise(Effect.provide(batch, services))
  const runs = readFileSync(join(dir, 'runs'), 'utf8').trim().split('\n')
  return { result, has: (option: string) => runs.map((run) => run.includes(option)) }
}

function makeSource(secs = 3) {
  const source = join(dir, 'clip.mp4')
  const inputs = [`color=s=16x16:d=${secs}`, `sine=d=${secs}`].flatMap((input) => [
    ...['-f', 'lavfi', '-i', input],
  ])
  execFileSync('ffmpeg', ['-v', 'error', ...inputs, source])
  return source
}

test('a hardware encoder stays in use when it fails at first', async () => {
  const source = makeSource()
  const ffmpeg = program(`case "$*" in
*nullsrc*) exit;;
*-hwaccel*|*loudnorm*) echo "[AVFilterGraph @ 0x55] No such filter: 'loudnorm'" >&2; exit 1;;
esac
for output; do :; done
cp '${source}' "$output"`)
  const { result, has } = await normalize(source, ffmpeg)
  expect(result).toMatchObject({ success: true, duration_secs: 3 })
  expect(has('h264_nvenc')).toEqual([true, true, true, true])
  expect(has('-hwaccel cuda')).toEqual([true, true, false, false])
  expect(has('loudnorm')).toEqual([true, false, true, false])
})

test.each([
  ['a full disk', 'trap \'\' XFSZ; ulimit -f 1; exec ffmpeg "$@"'],
  ['an encoder that was killed', 'kill -KILL $$'],
])('%s fails, and does not cost the clip its loudness', async (_, fault) => {
  const source = makeSource()
  const failed = await normalize(source, program(SOFTWARE + fault))
  expect(failed.result?.success).toBe(false)
  const { result, has } = await normalize(source, program(REAL))
  expect(result?.error).toBeNull()
  expect(has('loudnorm')).toEqual([true, true])
})

test('what is needed of a clip is encoded, unless there is as much already', async () => {
  const source = makeSource(5)
  const made = []
  for (const needed of [1.5, 2, 3, 60, undefined, 1]) {
    const { result, has } = await normalize(source, program(REAL), needed)
    made.push([result?.duration_secs, has('loudnorm')])
  }
  // The loudness is that of the whole clip, however short its copy is.
  const encoded = (times: number) => Array(times).fill(true)
  expect(made).toEqual([
    [2, encoded(1)],
    [2, encoded(1)],
    [4, encoded(2)],
    [5, encoded(3)],
    [5, encoded(3)],
    [5, encoded(3)],
  ])
})
