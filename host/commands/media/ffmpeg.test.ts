import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Effect, Layer } from 'effect'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { standIn } from '../../lib/programs/standIn'
import { FfmpegSidecar } from '../../services/FfmpegSidecar'
import { checkFfmpeg, trimAudioArgs } from './ffmpeg'

let dir: string
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), 'ffmpeg-'))
})
afterEach(() => rmSync(dir, { recursive: true }))

test('FFmpeg is usable when both programs start and tell their version', async () => {
  // Provides the two paths directly, so each case chooses which program is good, missing or
  // broken.
  const check = (ffmpegPath: string | null, ffprobePath: string | null) =>
    Effect.runPromise(
      Effect.provide(checkFfmpeg, Layer.succeed(FfmpegSidecar, { ffmpegPath, ffprobePath })),
    )
  const good = standIn(join(dir, 'good'), () => console.log('version 7\nbuilt'))
  // Ends without a failure but prints nothing to stdout, which must not count as a version.
  const silent = standIn(join(dir, 'silent'), () => console.error(' no display'))
  const broken = standIn(join(dir, 'broken'), () => process.exit(3))

  const versions = { ffmpeg_version: 'version 7', ffprobe_version: 'version 7' }
  expect(await check(good, good)).toMatchObject({ available: true, ...versions, error: null })
  expect(await check(good, null)).toMatchObject({
    available: false,
    ffmpeg_path: good,
    ffprobe_path: '',
    ffmpeg_version: null,
    error: 'FFmpeg is not installed yet',
  })
  // The other program did answer, but a failure of FFmpeg returns before its version is noted.
  expect(await check(silent, good)).toMatchObject({
    available: false,
    error: `${silent} -version produced only stderr: no display`,
    ffmpeg_version: null,
    ffprobe_version: null,
  })
  // Here FFmpeg's version stays, as it was noted before ffprobe's failure was looked at.
  expect(await check(good, broken)).toMatchObject({
    available: false,
    ffmpeg_version: 'version 7',
    ffprobe_version: null,
    error: `failed to run ${broken} -version: ended with 3`,
  })
})

// In the second case the fade of 2 s is longer than the part of 1 s, so the fade out begins at 0
// and not at -1.
test.each([
  [{ duration_seconds: 2.5 }, '-i a.mp3 -map 0:a:0 -t 2.5 -c:a pcm_s16le'],
  [
    { start_seconds: 1.5, duration_seconds: 1, fade_seconds: 2 },
    '-ss 1.5 -i a.mp3 -map 0:a:0 -t 1 -af afade=t=in:st=0:d=2,afade=t=out:st=0:d=2 -c:a pcm_s16le',
  ],
])('trims a sound by %j', (span, args) => {
  const input = { input_path: 'a.mp3', output_path: 'b.wav', ...span }
  expect(trimAudioArgs(input).join(' ')).toBe(args)
})
