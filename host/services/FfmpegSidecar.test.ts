/*
 * Checks the order in which the service looks for programs, and what it remembers. Each test gets
 * its own temporary folder, with the executable path and `PATH` pointed into it, so no program
 * installed on the machine can answer. Both are put back afterwards.
 */
import { chmodSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, dirname, join } from 'node:path'
import { Effect } from 'effect'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FfmpegSidecar } from './FfmpegSidecar'

const isWindows = process.platform === 'win32'
const ffmpeg = isWindows ? 'ffmpeg.exe' : 'ffmpeg'
const developed = isWindows
  ? 'win32/x64'
  : process.platform === 'darwin'
    ? 'darwin/arm64'
    : 'linux/x64'

let dir: string
const { execPath } = process
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), 'sidecar-'))
  process.execPath = join(dir, 'beside/node')
  vi.stubEnv('PATH', ['', join(dir, 'missing'), join(dir, 'searched')].join(delimiter))
})
afterEach(() => {
  process.execPath = execPath
  vi.unstubAllEnvs()
  rmSync(dir, { recursive: true })
})

function place(path: string, mode = 0o755) {
  const file = join(dir, path)
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, '')
  chmodSync(file, mode)
  return file
}

/**
 * Each call builds a new service, so a path remembered by an earlier one can't hide a file placed
 * since.
 */
const sidecar = () =>
  Effect.runSync(
    Effect.provide(
      FfmpegSidecar,
      FfmpegSidecar.layer({ resourcesDir: join(dir, 'resources'), assetsDir: join(dir, 'assets') }),
    ),
  )

test('prefers the downloaded program, then what ships, then what the system has', () => {
  place(isWindows ? 'searched/ffprobe.cmd' : 'searched/ffprobe', 0o644) // starts in no way
  expect(sidecar().ffprobePath).toBe(null)
  // The folders run from last choice to first, and earlier files stay, so each round shows that
  // the new file beats those before it.
  for (const folder of [
    'searched',
    `resources/${developed}`,
    'beside',
    'resources/ffmpeg',
    'assets/ffmpeg',
  ]) {
    const file = place(`${folder}/${ffmpeg}`)
    expect(sidecar().ffmpegPath).toBe(file)
  }
})

test('finds a program that arrives later, and remembers it', () => {
  const programs = sidecar()
  expect(programs.ffmpegPath).toBe(null)
  const file = place(`assets/ffmpeg/${ffmpeg}`)
  expect(programs.ffmpegPath).toBe(file)
  // With the file gone, the path can only come from memory.
  rmSync(file)
  expect(programs.ffmpegPath).toBe(file)
})
